#pragma once
#include <QByteArray>
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// kest.json: the settings that a DJ carries to another machine, or edits by hand.
struct PortableDocument
{
    enum State {
        Missing,
        Usable,
        Damaged, ///< There, but not a JSON object of at most 1 MiB.
        Refused  ///< A link, no file, or it cannot be opened: left alone.
    };

    State state = Missing;
    QJsonObject content;
    QByteArray bytes;
    QString version; ///< Tells two contents apart.
    qint64 modifiedAt = -1;
};
PortableDocument readPortableDocument(const QString &path);

/// The document with these settings in it. Unknown sections and members stay, and so does what other operating systems
/// keep under their own names; every other value is replaced whole.
QJsonObject mergeSettingsObjects(const QJsonObject &present, const QJsonObject &settings);

/// What the program knows to be in the file: it has read or written that.
struct KnownDocument
{
    QString version;
    QJsonObject content;
};

struct DocumentOutcome
{
    bool ok = true;
    QString report; ///< For the operator, when there is something to tell.
    KnownDocument known;
    qint64 modifiedAt = -1; ///< Unknown while there is an edit in the file that the program has not read.
};
/// Brings the file up to these settings. A damaged file is kept under another name. Of a file that was edited since it
/// was known, only what the settings have changed is replaced.
DocumentOutcome writePortableSettingsFile(const QString &path, const QJsonObject &settings,
                                          const KnownDocument &known = {});

} // namespace kest::qtquick
