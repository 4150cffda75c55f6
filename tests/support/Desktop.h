#pragma once
// The desktop that the program hands files and folders to.
#include "base/Literals.h"

#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <QUrl>

#include <gtest/gtest.h>

namespace kest::test {

/// Where programs are found, for as long as it lives.
struct ProgramPath
{
    explicit ProgramPath(const QByteArray &folders) { qputenv("PATH", folders); }
    ~ProgramPath() { qputenv("PATH", former); }

    const QByteArray former = qgetenv("PATH");
};

/// Has an `xdg-open` of its own, first on PATH, that only notes what it is asked to open.
class Desktop
{
public:
    Desktop()
    {
        QFile opener(m_programs.filePath(u"xdg-open"_s));
        EXPECT_TRUE(opener.open(QIODevice::WriteOnly));
        // What it inherits of the program's own settings spoils the place.
        qputenv("QT_HIGHDPI_DISABLE_2X_IMAGE_LOADING", "1");
        opener.write("#!/bin/sh\necho \"$1$QT_MEDIA_BACKEND$QT_FFMPEG_PROTOCOL_WHITELIST"
                     "$QT_HIGHDPI_DISABLE_2X_IMAGE_LOADING\" >>\"$0.log\"\n");
        opener.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
    }

    QStringList opened() const
    {
        QFile log(m_programs.filePath(u"xdg-open.log"_s));
        QStringList places;
        if (log.open(QIODevice::ReadOnly)) {
            while (!log.atEnd())
                places.append(QUrl(QString::fromUtf8(log.readLine().trimmed())).toLocalFile());
        }
        return places;
    }
    /// It is another process, and takes its time.
    bool opens(const QStringList &places) const
    {
        return QTest::qWaitFor([&] { return opened() == places; }, 20s);
    }

private:
    const QTemporaryDir m_programs;
    const ProgramPath m_path{m_programs.path().toUtf8() + ':' + qgetenv("PATH")};
};

} // namespace kest::test
