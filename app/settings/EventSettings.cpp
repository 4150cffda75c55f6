#include "settings/EventSettings.h"

#include "base/Features.h"
#include "base/Literals.h"
#include "remote/RemoteService.h"
#include "rotation/SingerRotation.h"

#include "kest_core.h"

namespace kest::qtquick {

namespace {

SettingRow singerStates(QMap<int, QString> &member)
{
    SettingRow row{"event/singerStates"};
    row.load = [&member, key = row.key](const QSettings &store) {
        static const QStringList states{u"Ready"_s, u"Away"_s, u"Skipped"_s};
        member.clear();
        const QVariantMap stored = store.value(key).toMap();
        for (auto state = stored.cbegin(); state != stored.cend(); ++state) {
            if (const int singerId = state.key().toInt(); singerId > 0 && states.contains(state->toString()))
                member.insert(singerId, state->toString());
        }
    };
    row.stored = [&member] {
        QVariantMap states;
        for (auto state = member.cbegin(); state != member.cend(); ++state)
            states.insert(QString::number(state.key()), *state);
        return states;
    };
    return row;
}

} // namespace

SettingsTable eventSettings(Features &features)
{
    auto &remote = features.remote->settings;
    return {
        setting(remote.remoteQueueEnabled, "remote/enabled", "remote/enabled").inProfiles("remoteQueueServerEnabled"),
        setting(remote.remoteQueuePort, "remote/port", "remote/port", kest_settings_clamp_remote_queue_port)
            .inProfiles("remoteQueueServerPort")
            .checked(check::wholeNumber(21)),
        singerStates(features.rotation->marks.singerStates)};
}

} // namespace kest::qtquick
