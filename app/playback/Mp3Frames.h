#pragma once
#include <QByteArray>

namespace kest::qtquick {

/// Files that were cut together, or damaged on a stick, change their sample rate or their channels in mid-song. The
/// sound output keeps the converter of the first frame, and reads memory that is not there when fewer channels come.
/// So only the frames of the form that most of the song has are kept. All other files stay as they are.
void keepOneMp3Form(QByteArray &file);

} // namespace kest::qtquick
