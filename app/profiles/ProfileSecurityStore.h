#pragma once
#include <QByteArray>
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// The sealed file of the profiles' passwords. It opens only on the machine and for the user account that wrote it.
/// While it cannot be opened it is locked, until the program starts again: it knows only the records of earlier
/// versions, saves none, and never touches the file.
class ProfileSecurityStore
{
public:
    /// Opens the store at the path, or makes a new one. Records of earlier versions, by profile id, move in unless the
    /// profile has one. False when it is locked now.
    bool open(const QString &path, const QJsonObject &legacyRecords);
    enum class Replace { AnyFile, OwnFileOnly };
    /// Writes the document unless the file holds it. OwnFileOnly leaves a file that somebody else has put there.
    bool save(Replace replace = Replace::AnyFile);

    bool isLocked() const { return m_locked; }
    /// Why it is locked; empty while it is not.
    QString status() const { return m_status; }
    void addLegacyRecords(const QJsonObject &records);
    /// An empty record removes the profile's password.
    void setRecord(const QString &profileId, const QJsonObject &record);

    QJsonObject document; ///< "schema", "version" and the password records in "profiles".

private:
    bool lock(const QString &reason);

    QString m_path;
    QByteArray m_onDisk; ///< As it was last read or written here.
    bool m_locked = false;
    QString m_status;
};

/// The two identities under which the program's maker has sealed stores.
enum class MakerIdentity { Current, Earlier };

QByteArray thisMachine();
QByteArray deriveProfileSecurityKey(MakerIdentity identity, const QByteArray &machine);
/// Encrypts and decrypts.
QByteArray applyProfileSecurityKeystream(const QByteArray &data, const QByteArray &key);
QJsonObject sealProfileSecurityStore(const QJsonObject &document);
/// The document of an envelope that is whole and ours, else an empty one.
QJsonObject openProfileSecurityStore(const QJsonObject &envelope, bool &opened);
/// True for an envelope that was sealed under the earlier identity.
bool isEarlierEnvelope(const QJsonObject &envelope);

} // namespace kest::qtquick
