#include "soundboard/SoundboardSetsWriter.h"

#include "base/Literals.h"
#include "platform/DamagedFiles.h"

#include <QDir>

namespace kest::qtquick {

void SoundboardSetsWriter::offer(const SoundboardSetsDocument &document)
{
    const std::lock_guard lock(m_offerMutex);
    m_newest = document;
    ++m_offered;
}

QString SoundboardSetsWriter::flush()
{
    const std::lock_guard disk(m_diskMutex);
    std::unique_lock offers(m_offerMutex);
    const SoundboardSetsDocument document = m_newest;
    const int number = m_offered;
    offers.unlock();
    if (number == m_written)
        return {};
    const QString why = write(document);
    if (why.isEmpty())
        m_written = number;
    return why;
}

QString SoundboardSetsWriter::write(const SoundboardSetsDocument &document)
{
    const QFileInfo present(m_path);
    if (!QDir().mkpath(present.absolutePath()))
        return u"Could not create soundboard set folder"_s;
    if (m_mustSetAside && present.exists() && setFileAside(m_path).isEmpty())
        return u"The unreadable sets file could not be set aside"_s;
    m_mustSetAside = false;
    QString why;
    return replaceWholeFile(m_path, soundboardSetsJson(document), FileReaders::AsUsual, &why) ? QString() : why;
}

} // namespace kest::qtquick
