#include "settings/UpdateSettings.h"

#include "base/Literals.h"
#include "settings/SettingsTable.h"
#include "settings/SettingsWriter.h"

namespace kest::qtquick {

namespace {

SettingsTable updateSettings(KestUpdateSettings &update)
{
    return {setting(update.enabled, "updates/enabled", ""),
            setting(update.channel, "updates/channel", "", normalizeUpdateChannel)};
}

} // namespace

QString normalizeUpdateChannel(const QString &channel)
{
    return channel.toLower() == u"private" ? u"private"_s : u"stable"_s;
}

KestUpdateSettings loadUpdateSettings(const QSettings &store)
{
    KestUpdateSettings update;
    for (const SettingRow &row : updateSettings(update))
        row.load(store);
    return update;
}

void saveUpdateSettings(QSettings &store, KestUpdateSettings update)
{
    for (const SettingRow &row : updateSettings(update))
        writeSettingIfChanged(store, row.key, row.stored());
}

} // namespace kest::qtquick
