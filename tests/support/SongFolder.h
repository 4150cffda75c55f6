#pragma once
// A folder of small but playable songs.
#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace kest::test {

/// A quarter of a second of silence.
inline QByteArray silentMp3()
{
    QByteArray frame("\xFF\xFB\x90\x00", 4); // MPEG 1 layer III, 128 kbit/s, 44100 Hz
    return frame.append(413, '\0').repeated(10);
}

class SongFolder
{
public:
    explicit SongFolder(const QStringList &fileNames = {})
    {
        for (const QString &name : fileNames)
            add(name);
    }
    QString path() const { return m_folder.path(); }
    QString filePath(const QString &name) const { return m_folder.filePath(name); }

    void add(const QString &name, const QByteArray &content = silentMp3()) const
    {
        QDir().mkpath(QFileInfo(filePath(name)).path());
        QFile file(filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size()) << name.toStdString();
    }
    void remove(const QString &name) const { EXPECT_TRUE(QFile::remove(filePath(name))) << name.toStdString(); }

private:
    QTemporaryDir m_folder;
};

} // namespace kest::test
