#include "music/MusicState.h"

#include "base/Literals.h"

#include <QFileInfo>

#include <algorithm>

namespace kest::qtquick {

QString deckLetter(DeckId id)
{
    return id == DeckId::A ? u"A"_s : u"B"_s;
}

QString deckStatusText(DeckStatus status)
{
    switch (status) {
    case DeckStatus::Paused:
        return u"paused"_s;
    case DeckStatus::Playing:
        return u"playing"_s;
    case DeckStatus::FadingIn:
        return u"fadingIn"_s;
    case DeckStatus::FadingOut:
        return u"fadingOut"_s;
    case DeckStatus::Idle:
        break;
    }
    return u"idle"_s;
}

bool isFillerDeckActive(DeckStatus status)
{
    return status == DeckStatus::Playing || status == DeckStatus::FadingIn;
}

bool isFillerDeckRunning(DeckStatus status)
{
    return isFillerDeckActive(status) || status == DeckStatus::FadingOut;
}

bool KestFillerState::isAutoplay() const
{
    return mode == u"between" || mode == u"continuous";
}

int KestFillerState::nextTrack(DeckId id, int from) const
{
    return nextUnconsumedFillerTrack(tracks, consumedTracks[id], from);
}

int KestFillerState::fillerTrackSelection() const
{
    return decks.a.index < 0 ? -1 : nextTrack(DeckId::B, decks.a.index);
}

QString normalizedDeckMode(const QString &mode)
{
    return mode.toLower() == u"single" ? u"single"_s : u"dual"_s;
}

QString normalizedTrackBehavior(const QString &behavior)
{
    return behavior.toLower() == u"delete" ? u"delete"_s : u"retain"_s;
}

int nextUnconsumedFillerTrack(const QStringList &tracks, const QSet<QString> &consumed, int from, int step)
{
    const int count = int(tracks.size());
    int index = from >= 0 ? from : step > 0 ? -1 : 0;
    for (int tried = 0; tried < count; ++tried) {
        index = (index + step + count) % count;
        if (!consumed.contains(tracks[index]))
            return index;
    }
    return -1;
}

QStringList fillerDeckTrackList(const QStringList &tracks, const QSet<QString> &consumed)
{
    QStringList left = tracks;
    if (!consumed.isEmpty())
        left.removeIf([&consumed](const QString &path) { return consumed.contains(path); });
    return left;
}

QString fillerDeckTitle(const QStringList &tracks, int index, const QString &fallback)
{
    const QString path = tracks.value(index);
    return path.isEmpty() ? fallback : QFileInfo(path).fileName();
}

QStringList fillerPreloadPaths(const QStringList &tracks, int deckAIndex, int deckBIndex, int limit)
{
    QStringList plan;
    const auto add = [&](int index) {
        const QString path = tracks.value(index);
        if (!path.isEmpty() && plan.size() < limit && !plan.contains(path))
            plan.append(path);
    };
    add(deckAIndex);
    add(deckBIndex);
    const int count = int(tracks.size());
    if (count == 0)
        return plan;
    const int a = std::clamp(deckAIndex, 0, count - 1);
    const int b = deckBIndex < 0 ? a : std::min(deckBIndex, count - 1);
    for (int ahead = 1; ahead <= count && plan.size() < limit; ++ahead) {
        add((a + ahead) % count);
        add((b + ahead) % count);
    }
    return plan;
}

} // namespace kest::qtquick
