#include "library/KaraokeProvider.h"

#include "kest_index.h"

namespace kest::qtquick {

QString karaokeProviderCodeForFile(const QString &path)
{
    char code[4] = {};
    return kest_index_provider_of(path.toUtf8().constData(), code, sizeof code) > 0 ? QString::fromLatin1(code)
                                                                                    : QString();
}

} // namespace kest::qtquick
