#include "settings/SettingsTable.h"

#include "appearance/ColorRules.h"
#include "base/Literals.h"
#include "platform/LocalPaths.h"

#include <QJsonDocument>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

SettingRow SettingRow::inProfiles(const QString &name) const
{
    return inProfiles(name, stored());
}

SettingRow SettingRow::inProfiles(const QString &name, const QVariant &builtIn) const
{
    SettingRow row = inProfilesWithoutDefault(name);
    row.ofDefaultProfile = [builtIn] { return builtIn; };
    return row;
}

SettingRow SettingRow::inProfilesWithoutDefault(const QString &name) const
{
    SettingRow row = *this;
    row.profileKey = name;
    row.captured = row.ofDefaultProfile = stored;
    return row;
}

SettingRow SettingRow::onlyBuiltIn() const
{
    SettingRow row = *this;
    row.captured = nullptr;
    return row;
}

SettingRow SettingRow::toleratedInProfiles(const QString &name) const
{
    SettingRow row = *this;
    row.profileKey = name;
    row.fromProfile = nullptr;
    return row;
}

SettingRow SettingRow::checked(const ProfileCheck &check) const
{
    SettingRow row = *this;
    row.checks.push_back(check);
    return row;
}

QString profileSettingsOffence(const SettingsTable &rows, const QJsonObject &settings, const QString &label)
{
    std::vector<std::pair<const ProfileCheck *, const SettingRow *>> due;
    const QStringList keys = settings.keys();
    for (const QString &key : keys) {
        const auto row = std::ranges::find(rows, key, &SettingRow::profileKey);
        if (key.isEmpty() || row == rows.end())
            return u"%1: unknown preference '%2'"_s.arg(label, key);
        for (const ProfileCheck &check : row->checks)
            due.emplace_back(&check, &*row);
    }
    std::ranges::stable_sort(due, {},
                             [](const auto &entry) { return std::pair(entry.first->step, entry.first->rank); });
    for (const auto &[check, row] : due) {
        const QString offence =
            check->offence({settings, label, row->profileKey, settings[row->profileKey], row->ruled});
        if (!offence.isEmpty()) // Those about colours have the label in their middle.
            return check->step == ProfileCheck::Colors ? offence : u"%1: %2"_s.arg(label, offence);
    }
    return {};
}

DocumentPlace findInDocument(const QJsonObject &document, const QString &place)
{
    const QStringList path = place.split(u'/');
    DocumentPlace found{document, path.last()};
    for (qsizetype depth = 0; depth + 1 < path.size(); ++depth)
        found.parent = jsonObject(found.parent, path[depth]);
    return found;
}

void putInDocument(QVariantMap &document, const QString &place, const QVariant &value)
{
    QVariantMap *parent = &document;
    const QStringList path = place.split(u'/');
    for (qsizetype depth = 0; depth + 1 < path.size(); ++depth) {
        QVariant &child = (*parent)[path[depth]];
        if (child.typeId() != QMetaType::QVariantMap)
            child = QVariantMap();
        parent = static_cast<QVariantMap *>(child.data());
    }
    parent->insert(path.last(), value);
}

QString onThisPlatform(const QString &place)
{
    return place + u'/' + platformKey();
}

SettingRow volumeSetting(double &member, const QString &key, const Rule<double> &rule)
{
    const QString percent = key + u"Percent"_s;
    SettingRow row = setting(member, key, key, rule);
    row.apply = [&member, key, percent, rule](const QJsonObject &document) {
        const DocumentPlace exact = findInDocument(document, key), older = findInDocument(document, percent);
        if (!exact.value().isDouble() && older.value().isDouble())
            member = rule(jsonMember(older, 0.0) / 100);
        else
            member = rule(jsonMember(exact, member));
    };
    row.put = [&member, key, percent](QVariantMap &document) {
        putInDocument(document, key, member);
        putInDocument(document, percent, int(std::lround(member * 100)));
    };
    return row;
}

std::function<void(const DocumentPlace &)> colorOrPresent(QString &member)
{
    return [&member](const DocumentPlace &at) { member = normalizeHexColor(jsonMember(at, member), member); };
}

QVariant jsonText(const QVariant &stored)
{
    const QJsonValue value = QJsonValue::fromVariant(stored);
    const QJsonDocument document = value.isArray() ? QJsonDocument(value.toArray()) : QJsonDocument(value.toObject());
    return document.toJson(QJsonDocument::Compact);
}

Rule<QString> coreTextRule(const char *(*rule)(const char *))
{
    return [rule](const QString &text) { return QString::fromUtf8(rule(text.toUtf8().constData())); };
}

Rule<QString> trimmedText()
{
    return [](const QString &text) { return text.trimmed(); };
}

Rule<QString> oneOf(const QStringList &texts, const QString &fallback)
{
    return [texts, fallback](const QString &text) { return texts.contains(text) ? text : fallback; };
}

} // namespace kest::qtquick
