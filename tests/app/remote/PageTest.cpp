#include "Venue.h"

#include <QProcess>

using namespace kest::qtquick;
using namespace kest::test;

/// singer_page.py holds the phone. When it prints a line, the DJ does that and answers.
TEST_F(Venue, SingerPageInABrowser)
{
    const QString markup = "<img src=x onerror=alert(1)>";
    for (const QString &title : {markup, u"Hello, Again"_s, u"Hello World"_s, QString(150, u'W')})
        song(title);
    QProcess phone;
    phone.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    QObject::connect(&phone, &QProcess::readyRead, &phone, [&] {
        while (phone.canReadLine()) {
            const QByteArray wish = phone.readLine().trimmed();
            if (wish == "add") {
                requests.acceptRemoteQueueRequest(0);
                kest_core_restore_history_entry(core, kest_core_queue_song_id(core, 0), 1, markup.toUtf8(),
                                                double(QDateTime::currentSecsSinceEpoch()));
            } else if (wish == "reload library") {
                state.mediaIndex->raiseLibraryRevision();
            } else if (wish.startsWith("PIN ")) {
                logins.resetRemoteSingerCode(0, wish.sliced(4), wish.sliced(4));
            }
            phone.write("done\n");
        }
    });
    phone.start("python3", {KEST_TEST_FOLDER "/singer_page.py", QString::number(listen())});
    ASSERT_TRUE(QTest::qWaitFor([&] { return phone.state() == QProcess::NotRunning; }, 300'000));
    EXPECT_TRUE(phone.exitStatus() == QProcess::NormalExit && phone.exitCode() == 0);
    EXPECT_EQ(singers(), QStringList{markup});
    EXPECT_EQ(queued(), QStringList{markup});
    EXPECT_EQ(row()["path"], "/songs/Hello World.mp3") << "the account's favourite, whatever its id there";
}
