#include "settings/StoredTypes.h"

#include "base/Literals.h"
#include "platform/DamagedFiles.h"

#include <QFileInfo>
#include <QJsonDocument>

#include <algorithm>

namespace kest::qtquick {

namespace {

bool isNumber(const QVariant &value)
{
    bool converted = false;
    value.toDouble(&converted);
    return converted;
}

/// A file gives back texts and lists of texts, whatever type was put in; an empty list comes back as nothing.
bool isOfType(const QVariant &found, int type)
{
    static const QStringList switches{u"true"_s, u"false"_s, u"1"_s, u"0"_s};
    const bool isText = found.typeId() == QMetaType::QString;
    const bool isBlank = !found.isValid() || (isText && found.toString().isEmpty());
    const bool isList = found.typeId() == QMetaType::QStringList || found.typeId() == QMetaType::QVariantList;
    bool isWhole = false;
    switch (type) {
    case QMetaType::Bool:
        return switches.contains(found.toString(), Qt::CaseInsensitive);
    case QMetaType::Int:
        found.toInt(&isWhole);
        return isWhole;
    case QMetaType::Double:
        return isNumber(found);
    case QMetaType::QString:
        return isBlank || (!isList && found.canConvert<QString>());
    case QMetaType::QVariantMap:
        return isBlank || found.canConvert<QVariantMap>();
    case QMetaType::QVariantList:
        return isBlank || (isList ? std::ranges::all_of(found.toList(), isNumber) : isNumber(found));
    default:
        return isBlank || isText || isList;
    }
}

bool fitsRow(const QVariant &found, const SettingRow &row)
{
    if (row.fits)
        return row.fits(found);
    if (row.encode != jsonText)
        return isOfType(found, row.stored().typeId());
    const QJsonDocument json = QJsonDocument::fromJson(found.toByteArray());
    const QJsonValue value = json.isArray() ? QJsonValue(json.array()) : QJsonValue(json.object());
    return !json.isNull() && hasTypesOf(value, QJsonValue::fromVariant(row.stored()));
}

/// The rows themselves pass over the mistyped elements of a list.
QJsonObject mended(QJsonObject found, const QJsonObject &model)
{
    for (auto member = model.begin(); member != model.end(); ++member) {
        const QJsonValue value = found.value(member.key());
        if (value.isObject() && member->isObject())
            found[member.key()] = mended(value.toObject(), member->toObject());
        else if (value.type() != member->type() && !hasTypesOf(value, *member))
            found[member.key()] = QJsonValue(*member);
    }
    return found;
}

} // namespace

std::vector<const SettingRow *> takeOutMistypedValues(QSettings &store, const SettingsTable &rows)
{
    std::vector<const SettingRow *> mistyped;
    for (const SettingRow &row : rows) {
        const bool hasType = row.fits || (row.stored && !row.isGroup);
        if (hasType && !row.key.isEmpty() && store.contains(row.key) && !fitsRow(store.value(row.key), row))
            mistyped.push_back(&row);
    }
    if (mistyped.empty())
        return {};
    if (const QString file = QFileInfo(store.fileName()).canonicalFilePath(); !file.isEmpty())
        copyFileAside(file);
    for (const SettingRow *row : mistyped) {
        if (row->encode != jsonText) // Such a row takes what is sound of its text.
            store.remove(row->key);
    }
    return mistyped;
}

QJsonObject withoutMistypedMembers(const QJsonObject &document, const QString &path, const SettingsTable &rows)
{
    QVariantMap present;
    for (const SettingRow &row : rows) {
        if (row.put)
            row.put(present);
    }
    const QJsonObject model = QJsonObject::fromVariantMap(present);
    if (hasTypesOf(document, model))
        return document;
    copyFileAside(path);
    return mended(document, model);
}

} // namespace kest::qtquick
