#pragma once
#include <QIODevice>

#include <atomic>
#include <memory>

namespace kest::qtquick {

/// The sound of any media file as one long wave of a single form, for a player. Files that were cut together, or
/// damaged on a stick, change their sample rate or their channels in mid-song. The player's output keeps the converter
/// of the first frame, and reads memory that is not there when fewer channels come. Here all parts get the same form,
/// what is missing is silent, and the length is counted instead of guessed, so that the lyrics stay with the sound.
///
/// Made on the GUI thread. The file is looked at when the player first reads, on the player's own thread.
class DecodedSound : public QIODevice
{
public:
    /// Takes the open file. The path only names it: an extension helps to recognise a format.
    DecodedSound(std::unique_ptr<QIODevice> file, const QString &path, QObject *parent = nullptr);
    ~DecodedSound() override;

    /// 0 when the file holds no sound.
    qint64 size() const override;
    /// Nobody needs the rest any more: a player that is given another song waits for what it has begun to read. For the
    /// GUI thread.
    void abandon() { m_abandoned = true; }

protected:
    qint64 readData(char *to, qint64 most) override;
    qint64 writeData(const char *, qint64) override { return -1; }

private:
    class Decoder;
    Decoder *decoder() const;

    const std::unique_ptr<QIODevice> m_file;
    const QByteArray m_name;
    std::atomic_bool m_abandoned = false;
    mutable std::unique_ptr<Decoder> m_decoder; ///< Null until the first read.
};

} // namespace kest::qtquick
