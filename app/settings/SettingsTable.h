#pragma once
#include "base/JsonValues.h"
#include "settings/ProfileChecks.h"

#include <QSettings>
#include <QVariant>

#include <functional>
#include <vector>

namespace kest::qtquick {

/// Places in the portable document are named like keys: "playback/jogSeconds". They may lie deeper.
struct DocumentPlace
{
    QJsonObject parent;
    QString key;
    QJsonValue value() const { return parent.value(key); }
};

/// One stored value, described once: its names in the two stores and in DJ profiles, its rules and the member it lives
/// in. Loading, saving, applying and capturing all walk these rows, so a new setting is a new row in the table of its
/// group.
struct SettingRow
{
    QString key; ///< In the native store; empty when only the portable document has the value.
    std::function<void(const QSettings &store)> load;
    std::function<QVariant()> stored;
    /// Makes of it what the native store keeps. Long lists are spared this on the GUI thread.
    QVariant (*encode)(const QVariant &stored) = nullptr;
    bool isGroup = false; ///< The value is a map whose members are keys of their own below this one.
    /// Whether the native store holds a sound value; empty when the type of `stored` says it all.
    bool (*fits)(const QVariant &found) = nullptr;
    /// Between the member and the portable document, whole; empty when the value does not travel.
    std::function<void(const QJsonObject &document)> apply;
    std::function<void(QVariantMap &document)> put;

    QString profileKey;                 ///< In the settings of a DJ profile; empty when no profile has the value.
    std::function<QVariant()> captured; ///< What a profile takes from the present preferences.
    std::function<QVariant()> ofDefaultProfile; ///< What the built-in profile holds.
    /// Takes the value that stands at this place of a profile's settings, or does without.
    std::function<void(const DocumentPlace &at)> fromProfile;
    std::function<QVariant(const QVariant &)> ruled; ///< The row's rule, for the checks to try.
    std::vector<ProfileCheck> checks;                ///< What a profile file must pass.

    /// This row, with its value in DJ profiles. The built-in one holds what a new installation begins with: tables
    /// are made before anything is loaded.
    SettingRow inProfiles(const QString &name) const;
    SettingRow inProfiles(const QString &name, const QVariant &builtIn) const;
    /// The built-in profile leaves this value as it is.
    SettingRow inProfilesWithoutDefault(const QString &name) const;
    /// No DJ's profile takes this value; only the built-in one names it.
    SettingRow onlyBuiltIn() const;
    /// A profile file may name this value, but it is neither applied nor captured.
    SettingRow toleratedInProfiles(const QString &name) const;
    SettingRow checked(const ProfileCheck &check) const;
};

using SettingsTable = std::vector<SettingRow>;

/// The first offence in a settings document of a profile file, as a sentence that names the document by its label.
/// Empty when there is none.
QString profileSettingsOffence(const SettingsTable &rows, const QJsonObject &settings, const QString &label);

/// What a value becomes on its way in.
template <typename T>
using Rule = std::function<T(const T &)>;

DocumentPlace findInDocument(const QJsonObject &document, const QString &place);
void putInDocument(QVariantMap &document, const QString &place, const QVariant &value);
/// The place where this operating system's own version of a value stands: "media/foldersByPlatform" and the like.
QString onThisPlatform(const QString &place);

inline bool jsonMember(const DocumentPlace &at, bool fallback)
{
    return jsonBool(at.parent, at.key, fallback);
}
inline int jsonMember(const DocumentPlace &at, int fallback)
{
    return jsonInt(at.parent, at.key, fallback);
}
inline double jsonMember(const DocumentPlace &at, double fallback)
{
    return jsonDouble(at.parent, at.key, fallback);
}
inline QString jsonMember(const DocumentPlace &at, const QString &fallback)
{
    return jsonString(at.parent, at.key, fallback);
}

/// The usual row: a missing value leaves the member as it is, and what comes in passes the rule. Either name may be
/// empty.
template <typename T>
SettingRow setting(T &member, const QString &key, const QString &place, const std::type_identity_t<Rule<T>> &rule = {})
{
    const auto ruled = [rule](const T &value) { return rule ? rule(value) : value; };
    SettingRow row{key};
    if (!key.isEmpty()) {
        row.load = [&member, key, ruled](const QSettings &store) {
            member = ruled(store.value(key, QVariant::fromValue(member)).template value<T>());
        };
        row.stored = [&member] { return QVariant::fromValue(member); };
    }
    if constexpr (requires(const DocumentPlace &at) { jsonMember(at, member); }) {
        row.fromProfile = [&member, ruled](const DocumentPlace &at) { member = ruled(jsonMember(at, member)); };
        row.ruled = [ruled](const QVariant &value) { return QVariant(ruled(value.value<T>())); };
        if constexpr (std::is_same_v<T, bool>)
            row.checks = {check::boolean()};
        if (!place.isEmpty()) {
            row.apply = [&member, place, ruled](const QJsonObject &document) {
                member = ruled(jsonMember(findInDocument(document, place), member));
            };
            row.put = [&member, place](QVariantMap &document) { putInDocument(document, place, member); };
        }
    }
    return row;
}

/// A volume. Older documents have it in percent only, so it always stands there both ways.
SettingRow volumeSetting(double &member, const QString &key, const Rule<double> &rule);

/// For SettingRow::fromProfile: what is no colour leaves the present one.
std::function<void(const DocumentPlace &at)> colorOrPresent(QString &member);

/// For SettingRow::encode: compact JSON text.
QVariant jsonText(const QVariant &stored);

// ---- Rules that several groups share

/// Wraps a text rule of the core.
Rule<QString> coreTextRule(const char *(*rule)(const char *));
Rule<QString> trimmedText();
/// One of the texts, spelled exactly; anything else becomes the fallback.
Rule<QString> oneOf(const QStringList &texts, const QString &fallback);
template <typename T>
Rule<T> within(T lowest, T highest)
{
    return [lowest, highest](const T &value) { return value > lowest ? std::min(value, highest) : lowest; };
}

} // namespace kest::qtquick
