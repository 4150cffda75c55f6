#include "soundboard/Soundboard.h"
#include "base/Literals.h"
#include "operator/KestQtQuickOperatorState.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"

#include <QDir>
#include <QProcess>
#include <QSemaphore>
#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace kest::qtquick;

namespace {

const QString notRead = u"Saved soundboard sets could not be read. Default sounds loaded."_s;

struct Sounds : testing::Test
{
    QTemporaryDir data;
    const QByteArray usualData = qgetenv("KEST_UI_SMOKE_DATA_ROOT");
    std::unique_ptr<KestQtQuickOperatorState> state;
    QStringList said;

    Sounds() { qputenv("KEST_UI_SMOKE_DATA_ROOT", data.path().toUtf8()); }
    ~Sounds() override
    {
        state.reset();
        qputenv("KEST_UI_SMOKE_DATA_ROOT", usualData);
    }

    Soundboard &sounds() { return *state->soundboardClips; }
    KestSoundboardController &board() { return *sounds().controller(); }

    void launch()
    {
        state.reset();
        said.clear();
        state = std::make_unique<KestQtQuickOperatorState>();
        QObject::connect(&board(), &KestSoundboardController::statusChanged, [this](auto text) { said << text; });
    }
    void restart()
    {
        launch();
        ASSERT_TRUE(QTest::qWaitFor([this] { return board().initialized(); }, 30s));
    }
    void settle()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return state->mediaWorkInFlight == 0; }, 30s));
    }
    QString write(const QString &name, const QByteArray &bytes)
    {
        EXPECT_TRUE(replaceWholeFile(QDir(data.path()).filePath(name), bytes));
        return QDir(data.path()).filePath(name);
    }
    QByteArray stored() { return readWholeFile(soundboardSetsPath(), 1 << 24).bytes; }
};

TEST_F(Sounds, SetsFileIsReadWholeOrNotAtAll)
{
    const struct
    {
        const char *json;
        int selected; ///< -1: refused
    } cases[] = {
        {R"({"sets":[{"name":"a","clips":[]},{"name":"A","clips":[]}],"selected":7})", 1},
        {R"({"sets":[{"name":"a","clips":[]},{"name":"b","clips":[]}],"selected":-4})", 0},
        {R"({"sets":[{"name":"a","clips":[]},{"name":"b","clips":[]}],"selected":"1"})", 0},
        {R"({"sets":[]})", -1},
        {R"({"sets":[{"name":"a","clips":[]},{"name":" a ","clips":[]}]})", -1},
        {R"({"sets":[{"name":" ","clips":[]}]})", -1},
        {R"({"sets":[{"name":"a","clips":{}}]})", -1},
        {R"({"sets":[{"name":"a","clips":[{"name":"x","path":""}]}]})", -1},
        {R"({"sets":[{"name":"a","clips":[{"name":" ","path":"/x.mp3"}]}]})", -1},
    };
    for (const auto &c : cases) {
        const auto document = parseSoundboardSets(c.json);
        EXPECT_EQ(document ? document->selected : -1, c.selected) << c.json;
    }
}

TEST_F(Sounds, FirstStartOffersTheBuiltInClipsAndTheOperatorsOwn)
{
    for (const char *name : {"b.WAV", "A.mp3", "my-best_clip.mp3", "notes.txt", "_.mp3"})
        write(u"custom-soundboard/"_s + name, "x");
    launch();
    EXPECT_FALSE(sounds().saveSoundboardSet("Too early"));
    settle();
    EXPECT_EQ(board().sets(), QStringList{"Default"});
    EXPECT_EQ(board().clips().mid(19), (QStringList{"Countdown", "_.mp3", "A", "b", "my best clip"}));
    EXPECT_FALSE(QFile::exists(soundboardSetsPath()));
}

TEST_F(Sounds, EveryBuiltInClipSoundsAtOnceAndSparesTheSpeakers)
{
    restart();
    ASSERT_EQ(board().clips().size(), 20);
    for (int clip = 0; clip < 20; ++clip) {
        SCOPED_TRACE(board().clips()[clip].toStdString());
        QProcess decoder;
        decoder.start("ffmpeg", {"-v", "error", "-i", board().clipPath(clip), "-f", "f32le", "-"});
        ASSERT_TRUE(decoder.waitForFinished());
        const QByteArray bytes = decoder.readAll();
        const std::span samples(reinterpret_cast<const float *>(bytes.constData()), size_t(bytes.size() / 4));
        ASSERT_GT(samples.size(), 8820u);
        EXPECT_LT(std::ranges::max(samples), 0.71);
        EXPECT_GT(std::ranges::max(samples.first(4410)), 0.02);
        EXPECT_LT(std::ranges::max(samples.last(16)), 0.01);
    }
}

TEST_F(Sounds, SetsAreFoundAgainEvenWhenTheProgramQuitsBeforeTheirTurnToBeWritten)
{
    restart();
    QSemaphore busy;
    for (int thread = 0; thread < 2; ++thread)
        state->workQueue->submit([&busy] { return busy.acquire(), QVariantMap(); }, [](const QVariantMap &) {});
    board().moveClip(0, 2);
    board().createSet();
    EXPECT_EQ(board().setIndex(), 0) << "unsaved edits are never dropped";
    EXPECT_TRUE(sounds().saveSoundboardSet(" Crowd "));
    board().createSet();
    board().editClip(-1, "", QUrl::fromLocalFile(write("Air horn.MP3", "x")).toString());
    EXPECT_FALSE(sounds().saveSoundboardSet("Crowd"));
    EXPECT_TRUE(sounds().saveSoundboardSet("Disco"));
    state->beginShutdown();
    busy.release(2);

    restart();
    EXPECT_EQ(board().sets(), (QStringList{"Crowd", "Disco"}));
    EXPECT_EQ(board().clips(), QStringList{"Air horn"});
    board().selectSet(0);
    EXPECT_EQ(board().clips().first(3), (QStringList{"Big Cheer", "Crowd Laugh", "Applause"}));
    EXPECT_TRUE(stored().contains("\":/soundboard/applause.mp3\""));
    EXPECT_EQ(board().clipPath(2), data.filePath("cache/soundboard/applause.mp3"));
}

TEST_F(Sounds, ClipWithoutACopyCostsNoSet)
{
    write("cache/soundboard", "a file where the folder belongs");
    write("soundboard-sets.json",
          R"({"sets":[{"name":"Mine","clips":[{"name":"Ding","path":":/soundboard/bell.mp3"}]}]})");
    restart();
    sounds().playSoundboardClip(0);
    EXPECT_EQ(said.last(), "Soundboard audio is unavailable: Ding");
    sounds().saveSoundboardSet("Still mine");
    QFile::remove(data.filePath("cache/soundboard"));
    restart();
    EXPECT_EQ(board().sets(), QStringList{"Still mine"});
    EXPECT_TRUE(QFileInfo(board().clipPath(0)).isFile());
}

TEST_F(Sounds, FileThatIsNotUnderstoodIsKept)
{
    const QString path = soundboardSetsPath();
    const QByteArray good = R"({"sets":[{"name":"Mine","clips":[]}]})";
    const std::function<void()> damages[] = {
        [&] { write(path, good.chopped(3)); },
        [&] { write(path, good + QByteArray(1 << 20, ' ')); },
        [&] { QFile::link(write("elsewhere.json", good), path); },
        [&] { mkfifo(path.toUtf8(), 0600); },
    };
    int kept = 0;
    for (const auto &damage : damages) {
        QFile::remove(path);
        damage();
        restart();
        EXPECT_EQ(said, QStringList{notRead}) << kept;
        sounds().selectSoundboardSet(0);
        settle();
        EXPECT_FALSE(board().dirty());
        EXPECT_TRUE(stored().contains("Default"));
        EXPECT_EQ(QDir(data.path()).entryList({"*.damaged-*"}, QDir::Files | QDir::System).size(), ++kept);
    }
}

TEST_F(Sounds, FailedWriteMakesTheSetUnsavedAgain)
{
    restart();
    QDir().mkpath(soundboardSetsPath());
    sounds().saveSoundboardSet("Default");
    settle();
    EXPECT_TRUE(board().dirty());
    EXPECT_EQ(said.last(), "Could not save soundboard set: soundboard-sets.json is not a regular file");
}

TEST_F(Sounds, ButtonsTakeOnlyMp3FilesAndNames)
{
    restart();
    const QString mine = write("mine.mp3", "x");
    board().editClip(0, "Mine", mine);
    const QStringList before = board().clips();
    board().editClip(-1, "Text", write("mine.txt", "x"));
    board().editClip(1, "Missing", data.filePath("missing.mp3"));
    board().editClip(0, " ", mine);
    board().editClip(20, "Beyond", mine);
    board().moveClip(0, 20);
    board().deleteClip(-1);
    EXPECT_EQ(board().clips(), before);
    EXPECT_EQ(said,
              (QStringList{"Choose a readable MP3 file.", "Choose a readable MP3 file.", "Enter a button name."}));
    QFile::remove(mine);
    board().editClip(0, "Renamed without its file", mine);
    EXPECT_EQ(board().clips().first(), "Renamed without its file");
}

TEST_F(Sounds, OnlyTheLastPressPlays)
{
    restart();
    for (int press = 0; press < 50; ++press)
        sounds().playSoundboardClip(press % 18);
    settle();
    EXPECT_EQ(said.filter("Playing"), QStringList{"Playing soundboard clip: Bell"});
    ASSERT_TRUE(board().mediaDevice());
    EXPECT_EQ(board().activeClip(), "Bell");

    sounds().playSoundboardClip(13);
    EXPECT_EQ(board().mediaDevice(), nullptr);
    for (const std::function<void()> &cut :
         {std::function<void()>([this] { board().stop(); }), {[this] { board().deleteClip(0); }}}) {
        sounds().playSoundboardClip(0);
        cut();
        settle();
        EXPECT_EQ(said.last(), "Soundboard stopped");
        EXPECT_TRUE(board().mediaUrl().isEmpty() && board().activeClip().isEmpty());
    }
}

TEST_F(Sounds, ClipThatCannotBeReadSaysWhy)
{
    restart();
    const QString path = data.filePath("clip.mp3");
    const struct
    {
        std::function<void()> spoil;
        const char *reason;
    } cases[] = {{[&] { QFile::resize(path, 0); }, "size"},
                 {[&] { QFile::resize(path, 300 << 20); }, "size"},
                 {[&] { QFile::remove(path); }, "unreadable"}};
    board().editClip(0, "Mine", write(path, "x"));
    for (const auto &c : cases) {
        c.spoil();
        sounds().playSoundboardClip(0);
        settle();
        EXPECT_EQ(said.last(),
                  u"Soundboard error: Could not load soundboard audio without disk streaming: "_s + c.reason);
        EXPECT_EQ(board().activeClip(), QString());
    }
}

} // namespace
