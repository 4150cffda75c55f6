#include "music/MusicFiles.h"

#include "base/Literals.h"
#include "kest_core.h"

namespace kest::qtquick {

QStringList fillerAudioNameFilters()
{
    QStringList filters;
    for (int i = 0; i < kest_filler_audio_extension_count(); ++i)
        filters.append(u"*."_s + QString::fromUtf8(kest_filler_audio_extension(i)));
    return filters;
}

} // namespace kest::qtquick
