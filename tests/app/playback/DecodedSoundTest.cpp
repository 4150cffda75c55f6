// What a player gets to hear of a file, with files made by ffmpeg. The sound grows louder with every second, so that it
// tells where in the song it belongs.
#include "playback/DecodedSound.h"
#include "playback/DriveFile.h"
#include "playback/MediaFile.h"

#include "base/Literals.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <cmath>
#include <ctime>
#include <sys/stat.h>

using namespace kest::qtquick;

namespace {

constexpr qint64 headerSize = 104, rate = 44100;

/// A stick that counts what is read from it, and can fail for a moment, or for good once its end was read.
struct Stick : QFile
{
    qint64 bytesRead = 0;
    bool isLoose = false;
    bool failsAfterItsEnd = false;

    explicit Stick(const QString &path) : QFile(path) { open(ReadOnly | Unbuffered); }
    qint64 readData(char *to, qint64 most) override
    {
        const qint64 read = isLoose ? -1 : QFile::readData(to, most);
        bytesRead += std::max<qint64>(read, 0);
        isLoose |= failsAfterItsEnd && read == 0;
        return read;
    }
};

struct Sounds : testing::Test
{
    QTemporaryDir folder;
    int made = 0;

    /// A part of the song, as a file of its own.
    QString part(int from, int to, int channels, const QString &extension, const QStringList &options = {})
    {
        const QString path = folder.filePath(u"%1.%2"_s.arg(++made).arg(extension));
        const QString side = u"0.08*(1+floor(t+%1))*sin(2*PI*500*t)"_s.arg(from);
        const QString sound = u"aevalsrc=%1:s=44100:d=%2"_s.arg(QStringList(channels, side).join('|')).arg(to - from);
        run(QStringList{"-f", "lavfi", "-i", sound} + options + QStringList{path});
        return path;
    }
    QString joined(const QStringList &parts, const QString &extension)
    {
        const QString path = folder.filePath(u"%1.%2"_s.arg(++made).arg(extension));
        QFile whole(path);
        EXPECT_TRUE(whole.open(QIODevice::WriteOnly));
        for (const QString &part : parts) {
            QFile file(part);
            EXPECT_TRUE(file.open(QIODevice::ReadOnly) && whole.write(file.readAll()) > 0);
        }
        return path;
    }
    /// The same packets in another container.
    QString repacked(const QString &file, const QString &extension)
    {
        const QString path = folder.filePath(u"%1.%2"_s.arg(++made).arg(extension));
        run({"-i", file, "-c", "copy", path});
        return path;
    }
    static void run(const QStringList &options)
    {
        ASSERT_EQ(QProcess::execute("ffmpeg", QStringList{"-loglevel", "fatal", "-y"} + options), 0);
    }
    static std::unique_ptr<DecodedSound> inMemory(const QString &path)
    {
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        auto buffer = std::make_unique<QBuffer>();
        buffer->setData(file.readAll());
        buffer->open(QIODevice::ReadOnly);
        return std::make_unique<DecodedSound>(std::move(buffer), path);
    }
    static std::unique_ptr<DecodedSound> onDrive(const QString &path)
    {
        return std::make_unique<DecodedSound>(std::make_unique<DriveFile>(path), path);
    }
    static qint64 bytesPerFrame(DecodedSound &sound)
    {
        sound.seek(0);
        return sound.read(headerSize).at(58) * qint64(sizeof(float));
    }
    static double seconds(DecodedSound &sound)
    {
        return double(sound.size() - headerSize) / double(rate * bytesPerFrame(sound));
    }
    /// Which second of the song is heard there; 0 is silence.
    static int heardAt(DecodedSound &sound, double second)
    {
        const qint64 frame = bytesPerFrame(sound);
        sound.seek(headerSize + qint64(second * rate) * frame);
        const QByteArray bytes = sound.read(rate / 10 * frame);
        float loudest = 0;
        for (qsizetype i = 0; i + 4 <= bytes.size(); i += 4)
            loudest = std::max(loudest, std::abs(*reinterpret_cast<const float *>(bytes.constData() + i)));
        return int(std::lround(loudest / 0.08));
    }
};

} // namespace

TEST_F(Sounds, EverySecondIsWhereItBelongs)
{
    const QStringList bare{"-write_xing", "0", "-id3v2_version", "0"}, slow{"-ar", "22050"};
    const auto variable = [&](int from, int to) { return part(from, to, 2, "mp3", bare + QStringList{"-q:a", "2"}); };
    const auto constant = [&](int from, int to) {
        return part(from, to, 2, "mp3", bare + QStringList{"-b:a", "320k"});
    };
    const QString aac = joined({part(0, 4, 2, "aac"), part(4, 8, 1, "aac")}, "aac");
    const QString ac3 = joined({part(0, 4, 6, "ac3"), part(4, 8, 2, "ac3")}, "ac3");
    const struct
    {
        const char *what;
        QString file;
    } cases[] = {
        {"MP3", part(0, 8, 2, "mp3")},
        {"MP3 without a length, quiet first", joined({variable(0, 4), constant(4, 8)}, "mp3")},
        {"MP3 whose length is that of its first part", joined({part(0, 4, 2, "mp3"), constant(4, 8)}, "mp3")},
        {"MP3, then one slow channel", joined({part(0, 4, 2, "mp3"), part(4, 8, 1, "mp3", slow)}, "mp3")},
        {"MP3, one slow channel first", joined({part(0, 4, 1, "mp3", slow), part(4, 8, 2, "mp3")}, "mp3")},
        {"AAC", aac},
        {"M4A", repacked(aac, "m4a")},
        {"AC3 in MP4", repacked(ac3, "mp4")},
        {"AC3 in MKV", repacked(ac3, "mkv")},
        {"FLAC", joined({part(0, 4, 6, "flac"), part(4, 8, 1, "flac")}, "flac")},
        {"WAV", part(0, 8, 1, "wav")},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        for (const bool fromDrive : {false, isVideoMediaPath(c.file)}) {
            const auto sound = fromDrive ? onDrive(c.file) : inMemory(c.file);
            EXPECT_NEAR(seconds(*sound), 8, 0.2); // each part of an MP3 has some padding
            for (const int second : {0, 1, 2, 3, 4, 5, 6, 7, 2, 6, 5, 0})
                EXPECT_EQ(heardAt(*sound, second + 0.5), second + 1) << (fromDrive ? "from the drive" : "in memory");
        }
    }
}

/// Its picture is shown by a player of its own, which waits too.
TEST_F(Sounds, PausesOfAVideoAreKept)
{
    const QString sound = part(0, 4, 2, "m4a");
    const struct
    {
        const char *times;
        int begins, goesOn; ///< When the first and the last two seconds of the sound are heard.
    } cases[] = {{"TS+5/TB", 5, 7}, {"TS+15/TB", 15, 17}, {"TS+15/TB*gte(TS*TB\\,2)", 0, 17}};
    for (const auto &c : cases) {
        for (const char *extension : {"mkv", "mp4"}) {
            SCOPED_TRACE(qPrintable(u"%1 in %2"_s.arg(c.times, extension)));
            const QString video = folder.filePath(u"%1.%2"_s.arg(++made).arg(extension));
            run({"-i", sound, "-c", "copy", "-bsf:a", u"setts=ts="_s + c.times, video});
            for (const auto &heard : {inMemory(video), onDrive(video)}) {
                EXPECT_NEAR(seconds(*heard), c.goesOn + 2, 0.15);
                for (const int second : {0, 4, c.begins, c.goesOn + 1, c.goesOn, c.begins + 1, 2}) {
                    const int first = second - c.begins, last = second - c.goesOn;
                    const int expected = last >= 0 ? last + 3 : first < 2 ? std::max(first + 1, 0) : 0;
                    EXPECT_EQ(heardAt(*heard, second + 0.5), expected) << second;
                }
            }
        }
    }
}

TEST_F(Sounds, ClockOfAJoinedVideoLeaps)
{
    const QStringList live{"-c:a", "aac", "-live", "1"}, now{"-muxdelay", "0", "-muxpreload", "0"};
    const QStringList later = now + QStringList{"-output_ts_offset", "100"};
    for (const QString &video : {joined({part(0, 4, 2, "mkv", live), part(4, 8, 2, "mkv", live)}, "mkv"),
                                 joined({part(0, 4, 2, "ts", now), part(4, 8, 2, "ts", later)}, "mp4")}) {
        const auto sound = inMemory(video);
        for (const int second : {0, 3, 4, 7})
            EXPECT_EQ(heardAt(*sound, second + 0.5), second + 1) << qPrintable(video);
    }
}

/// The index of a Matroska file names places by its picture only, and some files have none.
TEST_F(Sounds, SeekInAVideoReadsNoMoreThanItMust)
{
    const QString sound = part(0, 8, 2, "m4a");
    const QStringList picture{"-f", "lavfi", "-i", "color=s=160x120:r=10:d=8", "-i", sound, "-c:v", "rawvideo"};
    const struct
    {
        const char *isLive; // such a file has no index
        int second, largestPercentage;
    } cases[] = {{"0", 7, 25}, {"1", 1, 50}};
    for (const auto &c : cases) {
        const QString video = folder.filePath(u"%1.mkv"_s.arg(++made));
        run(picture + QStringList{"-c:a", "copy", "-live", c.isLive, video});
        auto file = std::make_unique<Stick>(video);
        Stick &stick = *file;
        DecodedSound heard(std::move(file), video);
        EXPECT_EQ(heardAt(heard, 0.1), 1);
        stick.bytesRead = 0;
        EXPECT_EQ(heardAt(heard, c.second + 0.5), c.second + 1);
        EXPECT_LT(100 * stick.bytesRead, c.largestPercentage * stick.size()) << c.isLive;
    }
}

TEST_F(Sounds, SoundGoesOnAfterAReadThatFailed)
{
    const QString song = part(0, 8, 2, "m4a", {"-b:a", "320k"});
    for (const char *extension : {"mp4", "mkv", "avi"}) {
        const QString video = repacked(song, extension);
        auto file = std::make_unique<Stick>(video);
        Stick &stick = *file;
        DecodedSound sound(std::move(file), video);
        EXPECT_EQ(heardAt(sound, 0.5), 1);
        stick.isLoose = true;
        EXPECT_EQ(heardAt(sound, 5.2), 0);
        stick.isLoose = false;
        EXPECT_EQ(heardAt(sound, 5.5), 6) << extension;
    }
}

/// Without a stated length, all of it is read before it plays, as browsers record.
TEST_F(Sounds, DriveThatIsGoneOnceTheLengthIsCountedIsNoSound)
{
    const QString video = part(0, 1, 2, "mkv", {"-live", "1"});
    auto file = std::make_unique<Stick>(video);
    file->failsAfterItsEnd = true;
    EXPECT_EQ(DecodedSound(std::move(file), video).size(), 0);
}

/// Its last packet may claim to last for hours.
TEST_F(Sounds, ShortOggIsShort)
{
    const QString brief = part(0, 1, 2, "ogg", {"-t", "0.2"});
    EXPECT_NEAR(seconds(*inMemory(brief)), 0.2, 0.05);
    EXPECT_NEAR(seconds(*inMemory(joined({part(0, 4, 2, "ogg"), brief}, "ogg"))), 4.2, 0.05);
}

TEST_F(Sounds, HugeCoverIsNotDecoded)
{
    const QString covered = folder.filePath("covered.mp3");
    run({"-f", "lavfi", "-i", "sine=d=1", "-f", "lavfi", "-i", "color=s=6000x6000:r=1:d=1", "-map", "0", "-map", "1",
         "-frames:v", "1", "-c:v", "png", "-disposition:v", "attached_pic", covered});
    const auto sound = inMemory(covered);
    const std::clock_t begin = std::clock();
    EXPECT_GT(sound->size(), 0);
    EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 0.1);
}

TEST_F(Sounds, AbsurdRateOfADamagedHeaderIsNoSound)
{
    const QString path = part(0, 1, 2, "wav");
    for (const char *rate : {"\x01\0\0\0", "\x04\xac\0\x10"}) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.seek(24) && file.write(rate, 4) == 4);
        file.close();
        EXPECT_EQ(inMemory(path)->size(), 0);
    }
}

TEST_F(Sounds, OnlyRegularFilesWithSoundAreOpened)
{
    const QString pipe = folder.filePath("pipe.mp4"), text = folder.filePath("text.mp3");
    ASSERT_EQ(mkfifo(qPrintable(pipe), 0600), 0);
    const QString list = folder.filePath("list.mp3"), other = QFileInfo(part(0, 1, 2, "mp3")).fileName();
    const QByteArray names = "ffconcat version 1.0\nfile " + other.toUtf8() + '\n';
    const QString script = folder.filePath("script.mp3"); // of a tone that lasts for 20 hours
    const QByteArray tone = "#!/usr/bin/sbagen -SE\n# SBaGen script\nts1: 200+4/50\noff: -\nNOW ts1\n+20:00:00 off\n";
    for (const auto &[path, content] :
         {std::pair(text, "This is no song."_ba), std::pair(list, names), std::pair(script, tone)}) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) > 0);
    }
    for (const QString &path : {pipe, text, list, script, folder.path(), folder.filePath("missing.mp3")}) {
        DecodedSound sound(std::make_unique<DriveFile>(path), path);
        EXPECT_EQ(sound.size(), 0) << qPrintable(path);
        EXPECT_LE(sound.read(1).size(), 0) << qPrintable(path);
    }
}
