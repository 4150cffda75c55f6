// History, statistics, song list and session report as the files that other programs open.
#include "ReportsFixture.h"
#include "base/StructuredText.h"

#include "playback/Transport.h"
#include "reports/HistoryPanel.h"
#include "reports/LibraryExports.h"
#include "reports/ReportFiles.h"
#include "reports/ReportPdf.h"
#include "reports/SessionHistory.h"
#include "reports/SessionReport.h"
#include "reports/Statistics.h"
#include "rotation/NextPerformance.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QProcess>

#include <csignal>
#include <sys/resource.h>

using namespace kest::qtquick;

namespace {

struct Exports : kest::test::Reports
{
    const double evening = double(QDateTime({2024, 5, 3}, {21, 41, 7}).toSecsSinceEpoch());

    void awkwardNight()
    {
        performed("=Ann", "Band, The", "Say \"%2\"", evening + 0.9);
        performed("Юля\nИванова", "", " 夜 ", 1e300);
    }
    /// The pages of a PDF, each as its lines in the order in which they were drawn.
    QList<QStringList> pages(const QString &name) const
    {
        QProcess reader;
        reader.start("pdftotext", {"-raw", at(name), "-"});
        EXPECT_TRUE(reader.waitForFinished());
        const QString text = QString::fromUtf8(reader.readAll()).normalized(QString::NormalizationForm_KC);
        QList<QStringList> all;
        for (const QString &page : text.split(u'\f', Qt::SkipEmptyParts))
            all.append(page.split(u'\n', Qt::SkipEmptyParts));
        return all;
    }
};

TEST(ExportTarget, IsAnAbsolutePathWithASuffix)
{
    const struct
    {
        QString typed, path;
    } cases[] = {
        {"/dj/list", "/dj/list.csv"},
        {"/dj/list.txt", "/dj/list.txt"},
        {"/dj/report.", "/dj/report..csv"},
        {" file:///dj/Night%201 ", "/dj/Night 1.csv"},
        {"/dj.d//old/../list", "/dj.d/list.csv"},
        {"out/list", QDir::current().filePath("out/list.csv")},
        {"  ", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(exportTargetPath(c.typed, "csv").toStdString(), c.path.toStdString());
}

TEST_F(Exports, HistoryKeepsEveryNameInItsCellAndOnItsLine)
{
    state.history->exportHistoryCsv(at("none"));
    EXPECT_EQ(said(), "No history to export");
    awkwardNight();
    EXPECT_EQ(state.history->historyRows().first().toMap()["played"], "Unknown");
    state.history->exportHistoryCsv(at("night"));
    EXPECT_EQ(said(), "Exporting history to CSV");
    settle();
    EXPECT_EQ(said(), "History CSV exported");
    EXPECT_EQ(read("night.csv"), "played_at,singer,artist,title,path\n"
                                 ",Юля Иванова,, 夜 ,/songs/1.mp3\n"
                                 "2024-05-03T21:41:07,'=Ann,\"Band, The\",\"Say \"\"%2\"\"\",/songs/0.mp3\n");
    state.history->exportHistoryText(at("night"));
    state.history->exportHistoryPdf(at("night"), false, false);
    settle();
    const QString time = QLocale().toString(QDateTime::fromSecsSinceEpoch(qint64(evening)), QLocale::ShortFormat);
    const QStringList lines{"Unknown time | Юля Иванова | 夜", time + " | =Ann | Band, The - Say \"%2\""};
    EXPECT_EQ(read("night.txt"), (lines.join('\n') + '\n').toStdString());
    EXPECT_EQ(pages("night.pdf").value(0).mid(2, 2).join('\n').toStdString(),
              lines.join('\n').normalized(QString::NormalizationForm_KC).toStdString());
    EXPECT_EQ(files(), (QStringList{"night.csv", "night.pdf", "night.txt"}));
}

TEST_F(Exports, SongCountsOnceItHasEnded)
{
    const int ann = sing("Ann");
    queue(ann, {"One", "Two"});
    state.transport->nextPerformance();
    state.transport->playPause();
    EXPECT_EQ(state.history->historyRows(), QVariantList()) << "it is still being sung";
    const double beganAt = state.currentSong->performance().beganAt;
    state.transport->finishCurrentPlayback();
    EXPECT_EQ(sung(), QStringList()) << "the event gets it with the next song";
    const QVariantList rows = state.history->historyRows();
    ASSERT_EQ(rows.size(), 1);
    EXPECT_EQ(rows[0].toMap()["title"], "One");
    EXPECT_EQ(rows[0].toMap()["playedAt"], beganAt);

    state.history->exportHistoryCsv(at("history"));
    state.statistics->exportStatisticsCsv(at("statistics"));
    state.sessionHistory->unlockAuditAdmin({});
    state.sessionHistory->exportSelectedAuditSessionReport(folder.path(), "session", "txt");
    settle();
    for (const auto &[file, line] : {std::pair{"history.csv", ",Ann,Artist,One,"},
                                     {"statistics.csv", "summary,plays,1\n"},
                                     {"session.txt", "Ann sang 'Artist - One' successfully."}})
        EXPECT_NE(read(file).find(line), std::string::npos) << file << '\n' << read(file);

    state.transport->nextPerformance();
    EXPECT_EQ(sung(), QStringList("One"));
    EXPECT_EQ(state.history->historyRows(), rows) << "whoever has chosen it finds it again";
}

/// Also after Previous, which takes the newest song out of the history.
TEST_F(Exports, RowOfTheSongThatHasEndedIsTheOneThatIsReplayed)
{
    const int ann = sing("Ann");
    queue(ann, {"One", "Two"});
    const auto end = [this] {
        state.transport->playPause();
        state.transport->finishCurrentPlayback();
    };
    end();
    state.transport->nextPerformance();
    state.nextPerformance->previousPerformance();
    ASSERT_EQ(loaded(), "One");
    end();
    state.history->replayHistoryEntry(0, 0);
    EXPECT_EQ(loaded(), "One") << said();
    EXPECT_EQ(sung(), QStringList("One"));
    EXPECT_EQ(state.history->historyRows().size(), 1);
}

TEST_F(Exports, SnapshotOfAnEndedShowHasItsLastSong)
{
    settle(); // earlier snapshots are read
    queue(sing("Ann"), {"One"});
    state.transport->playPause();
    state.transport->finishCurrentPlayback();
    state.recovery->archiveCurrentSessionAndStartFresh();
    EXPECT_EQ(state.statistics->statisticsSnapshotRows().value(0).toMap()["plays"].toInt(), 1) << said();
}

TEST_F(Exports, StatisticsListAllThreeTopsWhateverSnapshotsKeep)
{
    state.statistics->exportStatisticsText({});
    EXPECT_EQ(said(), "No statistics to export");
    performed("@Ann", "Band, The", "One", evening);
    state.statistics->settings.statisticsSaveSingers = false;
    state.statistics->exportStatisticsCsv(at("s"));
    state.statistics->exportStatisticsText(at("s"));
    state.statistics->exportStatisticsPdf(at("s"), true, true);
    settle();
    EXPECT_EQ(read("s.csv"),
              "category,name,count\nsummary,plays,1\nsummary,unique singers,1\nsummary,unique songs,1\n"
              "summary,unique artists,1\nsinger,'@Ann,1\nsong,\"Band, The - One\",1\nartist,\"Band, The\",1\n");
    EXPECT_EQ(read("s.txt"), "Kest Statistics\n\nPlays: 1\nUnique singers: 1\nUnique songs: 1\nUnique artists: 1\n\n"
                             "Top Singers\n1  @Ann\n\nTop Songs\n1  Band, The - One\n\nTop Artists\n1  Band, The\n\n");
    EXPECT_TRUE(pages("s.pdf").value(0).contains("1 @Ann"));
}

TEST_F(Exports, SongListIsSortedByArtistThenTitle)
{
    state.libraryExports->exportLibraryText(at("empty"));
    settle();
    EXPECT_EQ(said(), "Exported 0 songs to text");
    EXPECT_EQ(read("empty.txt"), "");

    kest_core_add_song(core, "/m/a.mp3", "-Go", "abba", "mp3");
    kest_core_add_song(core, "/m/z.mp3", "Rain", "Zoe, Jr", "mp3");
    kest_core_add_song(core, "/m/No.Name.mp4", " ", "", "mp4");
    state.libraryExports->exportLibraryCsv(at("songs"));
    state.libraryExports->exportLibraryText(at("songs"));
    settle();
    EXPECT_EQ(read("songs.csv"), "Path,Filename,Artist,Title,Format,CDG Path\n/m/a.mp3,a.mp3,abba,'-Go,mp3,\n"
                                 "/m/z.mp3,z.mp3,\"Zoe, Jr\",Rain,mp3,\n/m/No.Name.mp4,No.Name.mp4,,No.Name,mp4,\n");
    EXPECT_EQ(read("songs.txt"), "/m/a.mp3\n/m/z.mp3\n/m/No.Name.mp4\n");
    state.libraryExports->exportLibraryPdf(at("songs"), true, false);
    settle();
    EXPECT_EQ(said(), "Exported 3 songs to PDF");
    EXPECT_EQ(pages("songs.pdf").value(0).mid(2),
              (QStringList{"No.Name", "Zoe, Jr - Rain", "abba - -Go", "Page 1 of 1"}));
}

TEST_F(Exports, LargeLibraryIsWrittenWhole)
{
    std::string paths;
    for (int i = 0; i < 2500; ++i) {
        song(QString::number(i));
        paths += "/songs/" + std::to_string(i) + ".mp3\n";
    }
    state.libraryExports->exportLibraryText(at("songs"));
    settle();
    EXPECT_TRUE(read("songs.txt") == paths);
}

TEST_F(Exports, PdfHoldsEveryLineOnceAndNoEmptyPage)
{
    const struct
    {
        bool twoColumns, landscape;
        int lines, pages;
    } cases[] = {{false, false, 0, 1}, {false, false, 51, 1}, {false, false, 52, 2},
                 {true, true, 64, 1},  {true, true, 129, 3},  {true, false, 103, 2}};
    for (const auto &c : cases) {
        PdfReport report{.title = "Title", .subtitle = "Sub", .twoColumns = c.twoColumns, .landscape = c.landscape};
        for (int i = 0; i < c.lines; ++i)
            report.lines.append(u"Line %1"_s.arg(i));
        ASSERT_TRUE(writePdfReport(at("r.pdf"), report));
        const QList<QStringList> all = pages("r.pdf");
        ASSERT_EQ(all.size(), c.pages) << c.lines;
        QStringList body;
        for (int page = 0; page < c.pages; ++page) {
            EXPECT_EQ(all[page].last(), u"Page %1 of %2"_s.arg(page + 1).arg(c.pages));
            body += all[page].mid(2, all[page].size() - 3);
        }
        EXPECT_EQ(body, report.lines);
    }
}

TEST_F(Exports, PdfCutsALineOnlyAtTheColumnsEnd)
{
    ASSERT_TRUE(writePdfReport(at("r.pdf"), {.title = "T", .lines = {QString(300, u'n')}, .twoColumns = true}));
    QProcess reader;
    reader.start("pdftotext", {"-bbox", at("r.pdf"), "-"});
    ASSERT_TRUE(reader.waitForFinished());
    const auto box = QRegularExpression(R"re(xMin="([\d.]+)".*xMax="([\d.]+)".*>n+(…|\.\.\.)<)re")
                         .match(QString::fromUtf8(reader.readAll()));
    EXPECT_NEAR(box.captured(2).toDouble() - box.captured(1).toDouble(), 234, 6); // of 239 points
}

TEST_F(Exports, NeverReplaceASong)
{
    performed("Ann", "A", "One", evening);
    QDir(folder.path()).mkdir("real");
    QFile::link(at("real"), at("media"));
    put("real/Song.MP3", "music");
    kest_core_add_song(core, at("media/Song.MP3").toUtf8(), "Song", "", "mp3");
    QFile::link(at("real/Song.MP3"), at("link.csv"));
    for (const char *name : {"media/song.mp3", "media/./Song.MP3", "real/Song.MP3", "link"}) {
        state.history->hideHistoryDialog();
        state.history->exportHistoryCsv(at(name));
        EXPECT_EQ(said(), "Export destination is part of the media library") << name;
    }
    state.sessionHistory->unlockAuditAdmin({});
    state.sessionHistory->exportSelectedAuditSessionReport(folder.path(), "link", "csv");
    EXPECT_EQ(said(), "Session History export failed");
    settle();
    EXPECT_EQ(read("real/Song.MP3"), "music");

    state.history->exportHistoryCsv(at("media/other.mp3"));
    settle();
    EXPECT_EQ(said(), "History CSV exported");
}

TEST_F(Exports, ThatFailLeaveTheOldFileAndNothingElse)
{
    performed("Ann", "A", "One", evening);
    settle();
    QDir(folder.path()).mkdir("folder.csv");
    for (const char *name : {"folder", "missing/list"}) {
        state.history->exportHistoryCsv(at(name));
        settle();
        EXPECT_EQ(said(), "History CSV export failed") << name;
    }

    put("old", "old");
    std::signal(SIGXFSZ, SIG_IGN); // as on a full disk, writes fail after a few bytes
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{10, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool small = writeReportLines(at("old"), {QString(100, u'x')});
    const bool large = writeReportLines(at("old"), QStringList(1000, QString(100, u'x')));
    const bool print = writePdfReport(at("old"), {.title = "T", .lines = QStringList(1000, "Line")});
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(small || large || print);
    EXPECT_FALSE(writePdfReport(at("old"), {.title = "Cancelled"}, true));
    EXPECT_EQ(read("old"), "old");
    EXPECT_EQ(files(), (QStringList{"folder.csv", "old"}));
}

TEST(SessionReportName, StaysInItsFolderAndFitsAFileSystem)
{
    const struct
    {
        QString typed, name;
    } cases[] = {
        {"../../x", "..-..-x.txt"},
        {" a:/b \n c? ", "a-b c-.txt"},
        {"night.CSV", "night.txt"},
        {"a.pdf.csv", "a.pdf.txt"},
        {".json", "Default.txt"},
        {QString(130, u'a'), QString(120, u'a') + ".txt"},
        {QString(120, u'夜'), QString(80, u'夜') + ".txt"},
        {"a" + u"🎤"_s.repeated(70), "a" + u"🎤"_s.repeated(59) + ".txt"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(auditReportFileName(c.typed, "Default", ReportFormat::Text).toStdString(), c.name.toStdString());
}

TEST_F(Exports, SessionReportComesInEveryFormatButOnlyUnlocked)
{
    awkwardNight();
    SessionHistory &history = *state.sessionHistory;
    const auto exported = [&](const QString &format, const QString &name = "r") {
        history.exportSelectedAuditSessionReport(QUrl::fromLocalFile(at("new/folder")).toString(), name, format);
        return said();
    };
    EXPECT_EQ(exported("csv"), "No Session History report to export");
    history.unlockAuditAdmin({});
    EXPECT_EQ(exported("xml"), "Unsupported Session History export format");
    EXPECT_TRUE(files().isEmpty());
    for (const char *format : {"csv", "Text", "json", "gcf", " PDF "})
        exported(format);
    EXPECT_EQ(exported("auto", QString(120, u'夜')),
              "Session History exported: " + QString(80, u'夜').toStdString() + ".gcf");
    EXPECT_TRUE(state.property("toastMessage").toString().endsWith(".gcf exported to " + at("new/folder")));

    EXPECT_TRUE(read("new/folder/r.csv").starts_with("time,event,singer,title,artist,duration,action\n"));
    EXPECT_NE(read("new/folder/r.csv").find(",Performed,'=Ann,\"Say \"\"%2\"\"\",\"Band, The\",,\"'=Ann sang "),
              std::string::npos);
    const QStringList text = QString::fromStdString(read("new/folder/r.txt")).split('\n');
    EXPECT_EQ(text.size(), 6);
    EXPECT_EQ(text.filter("— | Performed | Юля Иванова | 夜 | ").size(), 1);
    EXPECT_TRUE(pages("new/folder/r.pdf").value(0).value(1).startsWith("2 rows - generated "));

    const auto decoded = QJsonDocument::fromJson(
        convertedDocument(QByteArray::fromStdString(read("new/folder/r.gcf")), KEST_VELT_FORMAT_JSON));
    const auto json = QJsonDocument::fromJson(QByteArray::fromStdString(read("new/folder/r.json")));
    EXPECT_EQ(json["rows"].toArray().toVariantList(), history.auditActionRows());
    EXPECT_EQ(decoded["rows"], json["rows"]);
    EXPECT_EQ(decoded["session"], json["session"]);

    history.exportSelectedAuditSessionReport(at("new/folder/r.csv/below"), "r", "csv");
    EXPECT_EQ(said(), "Session History export folder unavailable");
}

} // namespace
