#pragma once
#include <QJsonObject>
#include <QStringList>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

/// What a setting must be like in a profile file. Applying is lenient; these refuse whatever it would have to change.

/// One member of a settings document under examination.
struct CheckedSetting
{
    const QJsonObject &document;
    QString label; ///< Where the document stands in the file.
    QString key;
    QJsonValue value;
    std::function<QVariant(const QVariant &)> ruled; ///< What applying makes of a value.
};

/// Of several offences the operator hears the first: by step, and within a step by rank.
struct ProfileCheck
{
    enum Step {
        Booleans,
        Colors,
        Choices,
        ThemeOverrides,
        ThemeChoices,
        Numbers,
        Texts,
        Hotkeys,
        TextLists,
        NumberLists,
        Playlists
    };

    Step step;
    int rank;
    std::function<QString(const CheckedSetting &)> offence; ///< Empty for a value that passes.
};

namespace check {

ProfileCheck boolean();

ProfileCheck color(int rank);
ProfileCheck colorMembers(int rank);
ProfileCheck colorList(int rank);

ProfileCheck choice(int rank, const QStringList &allowed);
ProfileCheck themeOverrides(int rank, double maximum);
/// An id that the row's rule leaves as it is.
ProfileCheck themePreset(int rank);
/// One of the ids, or what the document's own base preset names under this key of its chrome.
ProfileCheck chrome(int rank, const QStringList &ids, const QString &chromeKey);
ProfileCheck skinRoles(int rank);

/// Numbers that the row's rule leaves as they are.
ProfileCheck wholeNumber(int rank);
ProfileCheck number(int rank);
/// Numbers between bounds of their own.
ProfileCheck wholeNumber(int rank, int lowest, int highest);
ProfileCheck number(int rank, double lowest, double highest);

/// A text that the row's rule leaves as it is.
ProfileCheck normalizedText(int rank);
ProfileCheck playlistName(int rank);
ProfileCheck hotkeys();

ProfileCheck pathList(int rank, int maximumItems);
ProfileCheck textList(int rank, int maximumItems, int maximumLength);
ProfileCheck numberList(int rank, int maximumItems, const std::function<double(int index, double value)> &clamp);
ProfileCheck itemCount(int rank, int maximumItems);
ProfileCheck playlists();

} // namespace check
} // namespace kest::qtquick
