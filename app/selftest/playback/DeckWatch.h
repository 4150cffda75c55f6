#pragma once
#include "selftest/WindowObjects.h"

#include <QObject>
#include <QStringList>

#include <array>
#include <functional>

class QMediaPlayer;

namespace kest::qtquick {

class KestQtQuickAudioProcessor;
class KestQtQuickOperatorState;

enum class WatchedDeck { Karaoke, MusicA, MusicB };
inline constexpr std::array watchedDecks{WatchedDeck::Karaoke, WatchedDeck::MusicA, WatchedDeck::MusicB};

template <typename T>
struct PerWatchedDeck
{
    std::array<T, watchedDecks.size()> values{};

    T &operator[](WatchedDeck deck) { return values[size_t(deck)]; }
    const T &operator[](WatchedDeck deck) const { return values[size_t(deck)]; }
};

/// What the karaoke deck and the two Music decks really do, from the moment the watch is made.
class DeckWatch : public QObject
{
public:
    explicit DeckWatch(KestQtQuickApp &app);

    /// Null while the window has none.
    QMediaPlayer *player(WatchedDeck deck);
    KestQtQuickAudioProcessor &processor(WatchedDeck deck) const;
    bool isPlaying(WatchedDeck deck) const;
    /// The highest band of its spectrum.
    double spectralLevel(WatchedDeck deck) const;

    int buffers(WatchedDeck deck) const { return m_buffers[deck]; }
    int musicBuffers() const { return buffers(WatchedDeck::MusicA) + buffers(WatchedDeck::MusicB); }
    const QStringList &audioRouteErrors() const { return m_audioRouteErrors; }

    std::function<void(WatchedDeck)> onBuffer;

private:
    const KestQtQuickOperatorState &m_show;
    WindowObjects m_objects;
    PerWatchedDeck<int> m_buffers;
    QStringList m_audioRouteErrors;
};

/// How steadily the lyrics are drawn. Times are milliseconds.
struct FrameCadence
{
    static constexpr qint64 longestSteadyGap = 500;

    int frames = 0;
    qint64 lastFrame = -1;
    qint64 totalGap = 0;
    qint64 maxGap = 0;

    void addFrame(qint64 now);
    double averageGap() const { return frames > 1 ? double(totalGap) / (frames - 1) : 0; }
};

} // namespace kest::qtquick
