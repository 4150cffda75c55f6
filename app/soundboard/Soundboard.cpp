#include "soundboard/Soundboard.h"

namespace kest::qtquick {

QString Soundboard::soundboardClipPath(int)
{
    return {};
}

bool Soundboard::saveSoundboardSet(const QString &)
{
    return {};
}

void Soundboard::selectSoundboardSet(int) {}

void Soundboard::createSoundboardSet() {}

void Soundboard::discardSoundboardChanges() {}

void Soundboard::editSoundboardClip(int, const QString &, const QString &) {}

void Soundboard::deleteSoundboardClip(int) {}

void Soundboard::moveSoundboardClip(int, int) {}

void Soundboard::playSoundboardClip(int) {}

void Soundboard::stopSoundboard() {}

void Soundboard::finishSoundboardClip() {}

void Soundboard::reportSoundboardError(const QString &) {}

void Soundboard::showSoundboardDialog() {}

void Soundboard::hideSoundboardDialog() {}

void Soundboard::refreshSoundboardClips() {}

void Soundboard::openSoundboardFolder() {}

void Soundboard::browseSoundboardCatalog() {}

} // namespace kest::qtquick
