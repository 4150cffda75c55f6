#include "rotation/SingerRotation.h"

namespace kest::qtquick {

void SingerRotation::setMoveSingerToBottomWhenLive(bool value)
{
    change(settings.moveSingerToBottomWhenLive, value, &OperatorSignals::changed);
}

void SingerRotation::setSingerRotationInsertMode(const QString &value)
{
    change(settings.singerRotationInsertMode, value, &OperatorSignals::changed);
}

void SingerRotation::setAutoOpenSongPickerAfterSingerAdd(bool value)
{
    change(settings.autoOpenSongPickerAfterSingerAdd, value, &OperatorSignals::changed);
}

void SingerRotation::setTitleCaseSingerNames(bool value)
{
    change(settings.titleCaseSingerNames, value, &OperatorSignals::changed);
}

void SingerRotation::setSelectedSingerIndex(int value)
{
    change(m_selectedSingerIndex, value, &OperatorSignals::singerSelectionChanged);
}

bool SingerRotation::addSinger(const QString &)
{
    return {};
}

void SingerRotation::renameSinger(int, const QString &) {}

void SingerRotation::moveSinger(int, int) {}

void SingerRotation::moveSingerBefore(int, int) {}

void SingerRotation::updateSingerState(int, const QString &) {}

void SingerRotation::clampSelection() {}

void SingerRotation::rebuildSingerRows() {}

} // namespace kest::qtquick
