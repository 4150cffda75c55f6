#include "reports/ReportFiles.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "base/OneLine.h"
#include "platform/LocalPaths.h"

#include <QDir>
#include <QFileInfo>
#include <QSaveFile>

#include <algorithm>

namespace kest::qtquick {

namespace {

bool same(QStringView a, QStringView b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

QString cleanAbsolutePath(const QString &path)
{
    return QDir::cleanPath(QFileInfo(path).absoluteFilePath());
}

bool hasReportSuffix(const QString &path)
{
    static const QStringList suffixes = u"csv txt pdf json gcf"_s.split(u' ');
    return suffixes.contains(QFileInfo(path).suffix(), Qt::CaseInsensitive);
}

/// A destination as it was named, and the file that a write would reach.
class Destination
{
public:
    explicit Destination(const QString &path)
        : m_named(cleanAbsolutePath(path))
        , m_reached(QFileInfo(path).canonicalFilePath())
    {
        if (const QFileInfo fresh(m_named); m_reached.isEmpty())
            m_reached = QDir(fresh.dir().canonicalPath()).filePath(fresh.fileName());
        m_fileNames = {QFileInfo(m_named).fileName(), QFileInfo(m_reached).fileName()};
    }

    bool couldBeMedia() const { return !hasReportSuffix(m_named) || !hasReportSuffix(m_reached); }
    /// Only a file of the same name is looked up on the disk.
    bool is(const QString &file) const
    {
        const auto endsIt = [&file](const QString &name) { return file.endsWith(name, Qt::CaseInsensitive); };
        return !file.isEmpty() && std::ranges::any_of(m_fileNames, endsIt) &&
               (same(cleanAbsolutePath(file), m_named) || same(QFileInfo(file).canonicalFilePath(), m_reached));
    }

private:
    QString m_named;
    QString m_reached;
    QStringList m_fileNames;
};

} // namespace

QString exportTargetPath(const QString &rawPath, const QString &defaultSuffix)
{
    const QString path = localPathFromUrlText(rawPath);
    if (path.isEmpty())
        return {};
    return cleanAbsolutePath(QFileInfo(path).suffix().isEmpty() ? path + u'.' + defaultSuffix : path);
}

bool isExportDestinationAllowed(const QString &destination, kest_core *core)
{
    if (destination.isEmpty())
        return false;
    const Destination target(destination);
    if (!target.couldBeMedia()) // spares the usual export a walk through the whole library
        return true;
    for (int index = 0, count = kest_core_song_count(core); index < count; ++index) {
        if (target.is(coreText(kest_core_song_path(core, index))) ||
            target.is(coreText(kest_core_song_cdg_path(core, index))))
            return false;
    }
    return true;
}

QString csvCellText(const QString &text)
{
    // A zero byte would end the text on its way to the core.
    return coreText(kest_csv_quote_field(text.toUtf8().replace('\0', ' ').constData()));
}

QString csvLine(const QStringList &fields)
{
    QStringList cells;
    for (const QString &field : fields)
        cells.append(csvCellText(field));
    return cells.join(u',');
}

bool writeReportFile(const QString &path, const std::function<bool(QIODevice &)> &fill)
{
    if (const QFileInfo present(path); present.exists() && !present.isFile())
        return false;
    QSaveFile file(path);
    // A buffered write that fails only when the file is flushed would not stop the commit.
    return file.open(QIODevice::WriteOnly) && fill(file) && file.flush() && file.commit();
}

bool writeReportBytes(const QString &path, const QByteArray &bytes)
{
    return !bytes.isEmpty() &&
           writeReportFile(path, [&bytes](QIODevice &file) { return file.write(bytes) == bytes.size(); });
}

bool writeReportLines(const QString &path, const QStringList &lines)
{
    return writeReportFile(path, [&lines](QIODevice &file) {
        file.setTextModeEnabled(true);
        return std::ranges::all_of(
            lines, [&file](const QString &line) { return file.write(oneLine(line).toUtf8() + '\n') > 0; });
    });
}

} // namespace kest::qtquick
