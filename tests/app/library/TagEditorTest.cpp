#include "library/TagEditor.h"
#include "EventFixture.h"
#include "TaggedFile.h"
#include "library/MediaFolders.h"

#include <QTest>

#include <csignal>
#include <filesystem>
#include <sys/resource.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct TagEditorTest : Event
{
    TagEditor &editor = *state.tagEditor;
    const SongFolder folder;

    QString load(const QString &path)
    {
        editor.loadFileEditorFolder(path);
        const QString waiting = editor.fileEditorStatus();
        EXPECT_TRUE(QTest::qWaitFor([&] { return editor.fileEditorStatus() != waiting; }, 20000));
        return editor.fileEditorStatus();
    }
    /// Makes it the only file, and the selected one.
    QString open(const QByteArray &content)
    {
        folder.add("song.mp3", content);
        load(folder.path());
        editor.selectFileEditorFile(0);
        return folder.filePath("song.mp3");
    }
    QString field(const char *key) const { return editor.fileEditorTag().value(key).toString(); }
    bool saveTitle(const QString &title)
    {
        return editor.saveFileEditorTag(title, field("artist"), field("album"), field("year"), field("track"),
                                        field("genre"), field("comment"));
    }
    QStringList names() const
    {
        QStringList found;
        for (const QVariant &row : editor.fileEditorRows())
            found.append(row.toMap()["name"].toString());
        return found;
    }
};

} // namespace

TEST_F(TagEditorTest, ListsWhatIsMp3ByNameOrContent)
{
    folder.add("b.MP3", "not looked at");
    folder.add("A sound.dat");
    folder.add("C tagged.bin", taggedMp3({}));
    folder.add("lyrics.txt", "\xFF\xFEL\0a\0"_ba);
    folder.add("bad rate.wav", "\xFF\xFB\xF0\x00"_ba);
    folder.add("b.cdg", "\x09\x01");
    folder.add(".hidden.mp3");
    folder.add("inner.mp3/deep.mp3");
    state.mediaFolders->settings.mediaFolder = folder.path();

    editor.showFileEditor();
    ASSERT_TRUE(QTest::qWaitFor([&] { return editor.fileEditorStatus() == "3 MP3 files"; }, 20000));
    EXPECT_EQ(names(), QStringList({"A sound.dat", "b.MP3", "C tagged.bin"}));
    EXPECT_FALSE(saveTitle("Title"));
    EXPECT_EQ(status(), "Select an MP3 before saving");

    ASSERT_TRUE(QFile::link(folder.filePath("inner.mp3"), folder.filePath("link")));
    for (const char *refused : {"link", "b.MP3", "none"})
        EXPECT_EQ(load(folder.filePath(refused)), "Choose a readable folder") << refused;
    EXPECT_EQ(names().size(), 3);
}

TEST_F(TagEditorTest, TheLatestFolderReplacesRowsAndSelectionTogether)
{
    const SongFolder overtaken({"x.mp3"}), latest({"y.mp3", "z.mp3"});
    const QString first = open(silentMp3());
    editor.loadFileEditorFolder(overtaken.path());
    EXPECT_EQ(field("path"), first) << "until the listing is there";
    EXPECT_EQ(load(QUrl::fromLocalFile(latest.path()).toString()), "2 MP3 files");
    EXPECT_EQ(editor.fileEditorFolder(), latest.path());
    EXPECT_TRUE(editor.fileEditorTag().isEmpty());
    EXPECT_FALSE(saveTitle("Title"));
}

TEST_F(TagEditorTest, ANewTitleLeavesEverythingElseAsItWas)
{
    const auto others = [](int version) {
        return id3Frame("TPE1", "\0One\0Two"_ba, version) + id3Frame("COMM", "\0eng\0First\r\nline "_ba, version) +
               id3Frame("COMM", "\0deu\0Zweiter"_ba, version) +
               id3Frame("APIC", "\0image/png\0\3\0"_ba + QByteArray(300, 'p'), version);
    };
    const QByteArray withVersion1 = silentMp3() + QByteArray("TAGOld").leftJustified(128, 0);
    const struct
    {
        const char *name;
        QByteArray content, keptFrames, sound;
    } cases[] = {
        {"2.3", taggedMp3(id3Frame("TIT2", "\0Old"_ba, 3) + others(3), 3), others(3), silentMp3()},
        {"2.4", taggedMp3(id3Frame("TIT2", "\0Old"_ba) + others(4)), others(4), silentMp3()},
        {"version 1 only", withVersion1, {}, withVersion1},
        {"no tag", silentMp3(), {}, silentMp3()},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        const QString path = open(c.content);
        const auto permissions = QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup;
        QFile::setPermissions(path, permissions);
        const auto before = QFile::permissions(path);
        ASSERT_TRUE(saveTitle("上を向いて歩こう")) << status().toStdString();
        EXPECT_EQ(status(), "Saved song.mp3");
        EXPECT_EQ(field("title"), "上を向いて歩こう");
        EXPECT_TRUE(contentOf(path).contains(c.keptFrames));
        EXPECT_EQ(contentOf(path).mid(readFileEditorTag(path).audioOffset), c.sound);
        EXPECT_EQ(QFile::permissions(path), before);

        const auto stamp = fileStamp(path);
        EXPECT_TRUE(saveTitle(field("title")));
        EXPECT_EQ(fileStamp(path), stamp) << "nothing differs, so nothing is written";
    }
}

TEST_F(TagEditorTest, WhatCannotTakeATagStaysAsItIs)
{
    const struct
    {
        QByteArray content;
        bool readable;
    } cases[] = {
        {"\0\0\0\x18"
         "ftypM4A more"_ba,
         true},
        {"RIFF....WAVEfmt ", true},
        {"OggS\0\2 and more"_ba, true},
        {taggedMp3({}, 2), false},
    };
    for (const auto &c : cases) {
        const QString path = open(c.content);
        const QString expected = c.readable ? "Could not save ID3 tag" : field("error");
        EXPECT_FALSE(saveTitle("Title"));
        EXPECT_EQ(editor.fileEditorStatus(), expected);
        EXPECT_EQ(contentOf(path), c.content);
        EXPECT_EQ(saveTitle(""), c.readable) << "a refused tag is not called saved";
    }
    folder.remove("song.mp3");
    EXPECT_FALSE(saveTitle("Title"));
    EXPECT_TRUE(QDir(folder.path()).isEmpty());
}

TEST_F(TagEditorTest, AFullDiskLeavesTheOldFile)
{
    const QByteArray song = silentMp3().repeated(20); // more than a file buffers
    const QString path = open(song);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small{2000, usual.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    QString error;
    const bool saved = writeFileEditorTag(path, {{"title", "Title"}}, error);
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);

    EXPECT_FALSE(saved);
    EXPECT_EQ(error, qt_error_string(EFBIG));
    EXPECT_EQ(contentOf(path), song);
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList{"song.mp3"});
}

TEST_F(TagEditorTest, ALinkStaysALink)
{
    const SongFolder elsewhere({"real.mp3"});
    ASSERT_TRUE(QFile::link(elsewhere.filePath("real.mp3"), folder.filePath("link.mp3")));
    load(folder.path());
    editor.selectFileEditorFile(0);
    EXPECT_EQ(editor.fileEditorTagPreview(0), "No ID3 text fields detected");
    ASSERT_TRUE(editor.saveFileEditorTag("Title", "", "", "", "7", "", ""));
    EXPECT_TRUE(QFileInfo(folder.filePath("link.mp3")).isSymLink());
    EXPECT_EQ(readFileEditorTag(elsewhere.filePath("real.mp3")).fields["title"], "Title");
    EXPECT_EQ(editor.fileEditorTagPreview(0), "Title: Title\nTrack: 7");
}

TEST(Mp3TagRewrite, GivesWayToAnotherProgram)
{
    namespace fs = std::filesystem;
    const QByteArray theirs = silentMp3().replace(100, 4, "edit");
    const std::function<void(const SongFolder &, const fs::path &)> meddlers[] = {
        [&](const SongFolder &folder, const fs::path &song) { // an edit of equal size
            folder.add("song.mp3", theirs);
            fs::last_write_time(song, fs::last_write_time(song) + 1s);
        },
        [&](const SongFolder &folder, const fs::path &song) { // another file of equal size and age
            folder.add("other", theirs);
            fs::last_write_time(song.parent_path() / "other", fs::last_write_time(song));
            fs::rename(song.parent_path() / "other", song);
        },
    };
    for (const auto &meddle : meddlers) {
        const SongFolder folder({"song.mp3"});
        const QString path = folder.filePath("song.mp3");
        Mp3TagRewrite rewrite(path);
        ASSERT_TRUE(rewrite.prepare({{"title", "Ours"}}));
        meddle(folder, path.toStdString());
        EXPECT_FALSE(rewrite.commit());
        EXPECT_EQ(rewrite.error(), "MP3 changed during metadata editing; replacement cancelled");
        EXPECT_EQ(contentOf(path), theirs);
    }
}

TEST(Mp3Tag, ItsProviderWinsOverTheNameOfTheFile)
{
    const struct
    {
        const char *name;
        QByteArray content;
        const char *code, *source;
    } cases[] = {
        {"A - B [SF].mp3", taggedMp3(id3Frame("TXXX", "\3KARAOKE_PROVIDER\0SBI"_ba)), "SBI", "metadata"},
        {"A - B [zm].mp3", silentMp3(), "ZM", "filename"},
        {"A [SC] B.mp3", silentMp3(), "", ""},
    };
    const SongFolder folder;
    for (const auto &c : cases) {
        folder.add(c.name, c.content);
        const Mp3Tag tag = readFileEditorTag(folder.filePath(c.name));
        EXPECT_EQ(tag.karaokeProvider, c.code) << c.name;
        EXPECT_EQ(tag.karaokeProviderSource, c.source) << c.name;
    }
}
