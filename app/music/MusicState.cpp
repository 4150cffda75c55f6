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

size_t Shuffle::rank(const QString &track) const
{
    constexpr size_t nextRound = size_t(1) << (8 * sizeof(size_t) - 2);
    const bool isHeard = heardInRound.contains(track);
    return qHash(track, round + isHeard) % nextRound + (isHeard ? nextRound : 0);
}

int KestFillerState::nextTrack(DeckId id, int from) const
{
    const QSet<QString> skipped = passedOver(id);
    if (!shuffle.on)
        return nextUnconsumedFillerTrack(tracks, skipped, from);
    // What a deck holds comes again only when there is nothing else.
    const QStringList held{tracks.value(from), tracks.value(decks[otherDeck(id)].index)};
    constexpr size_t last = size_t(1) << (8 * sizeof(size_t) - 1);
    int next = -1;
    size_t best = 0;
    for (int index = 0; index < tracks.size(); ++index) {
        const QString &track = tracks[index];
        if (skipped.contains(track))
            continue;
        const size_t rank = shuffle.rank(track) + (held.contains(track) ? last : 0);
        if (next < 0 || rank < best) {
            next = index;
            best = rank;
        }
    }
    return next;
}

int KestFillerState::previousTrack(DeckId id) const
{
    const int own = decks[id].index;
    const QSet<QString> skipped = passedOver(id);
    if (!shuffle.on)
        return nextUnconsumedFillerTrack(tracks, skipped, own, -1);
    const Deck &other = decks[otherDeck(id)];
    const QString playing = other.isRunning() ? tracks.value(other.index) : QString();
    const qsizetype here = shuffle.heard.indexOf(tracks.value(own));
    for (qsizetype before = (here < 0 ? shuffle.heard.size() : here) - 1; before >= 0; --before) {
        const QString &track = shuffle.heard[before];
        if (const int index = int(tracks.indexOf(track)); index >= 0 && track != playing && !skipped.contains(track))
            return index;
    }
    return skipped.contains(tracks.value(own)) ? -1 : own;
}

void KestFillerState::noteHeard(DeckId id)
{
    const QString track = tracks.value(decks[id].index);
    if (track.isEmpty())
        return;
    const QSet<QString> skipped = passedOver(DeckId::A) & passedOver(DeckId::B);
    const auto isDone = [&](const QString &other) {
        return shuffle.heardInRound.contains(other) || skipped.contains(other);
    };
    if (shuffle.heardInRound.contains(track) && std::ranges::all_of(tracks, isDone)) {
        ++shuffle.round;
        shuffle.heardInRound.clear();
    }
    shuffle.heardInRound.insert(track);
    shuffle.heard.removeOne(track);
    shuffle.heard.append(track);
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

QStringList fillerPreloadPaths(const KestFillerState &now, int limit)
{
    const QStringList &tracks = now.tracks;
    QStringList plan;
    const auto add = [&](int index) {
        const QString path = tracks.value(index);
        if (!path.isEmpty() && plan.size() < limit && !plan.contains(path))
            plan.append(path);
    };
    add(now.decks.a.index);
    add(now.decks.b.index);
    const int count = int(tracks.size());
    if (count == 0)
        return plan;
    if (now.shuffle.on) {
        QList<std::pair<size_t, int>> drawn;
        for (int index = 0; index < count; ++index)
            drawn.append({now.shuffle.rank(tracks[index]), index});
        const auto end = drawn.begin() + std::min(count, limit);
        std::partial_sort(drawn.begin(), end, drawn.end());
        std::for_each(drawn.begin(), end, [&add](const auto &next) { add(next.second); });
        return plan;
    }
    const int a = std::clamp(now.decks.a.index, 0, count - 1);
    const int b = now.decks.b.index < 0 ? a : std::min(now.decks.b.index, count - 1);
    for (int ahead = 1; ahead <= count && plan.size() < limit; ++ahead) {
        add((a + ahead) % count);
        add((b + ahead) % count);
    }
    return plan;
}

} // namespace kest::qtquick
