#include "recording/KestRecordingController.h"

namespace kest::qtquick {

KestRecordingController::KestRecordingController(Recordings &takes, OperatorSignals &notify)
    : QObject(&notify)
    , m_takes(&takes)
{
    connect(&notify, &OperatorSignals::changed, this, &KestRecordingController::changed);
}

} // namespace kest::qtquick
