#include "operator/KestQtQuickOperatorState.h"

#include "base/Literals.h"
#include "shell/KestQtQuickLayoutModel.h"

#include <gtest/gtest.h>

#include <QDirIterator>
#include <QMetaProperty>
#include <QRegularExpression>

#include <algorithm>
#include <random>

using namespace kest::qtquick;

namespace {

bool hasMember(const QObject &object, const QString &name)
{
    const QMetaObject *meta = object.metaObject();
    for (int i = 0; i < meta->methodCount(); ++i) {
        if (meta->method(i).name() == name)
            return true;
    }
    return meta->indexOfProperty(name.toUtf8()) >= 0;
}

/// What the window would read.
QMap<QByteArray, QVariant> values(const QObject &state)
{
    QMap<QByteArray, QVariant> all;
    const QMetaObject *meta = state.metaObject();
    for (int i = QObject::staticMetaObject.propertyCount(); i < meta->propertyCount(); ++i)
        all[meta->property(i).name()] = meta->property(i).read(&state);
    return all;
}

} // namespace

// A misspelt name reads as undefined, and in a handler or a rare branch no test would hear of it.
TEST(OperatorState, HasEveryMemberThatADocumentNames)
{
    const KestQtQuickOperatorState state;
    const KestQtQuickLayoutModel layout;
    const QRegularExpression use(uR"((?<![\w.])(operatorState|layout)\??\.(\w+)(?:\??\.(\w+))?)"_s);
    int uses = 0;
    QDirIterator documents(u":/qt/qml/KestQtQuick"_s, {u"*.qml"_s, u"*.js"_s}, QDir::Files,
                           QDirIterator::Subdirectories);
    while (documents.hasNext()) {
        QFile document(documents.next());
        ASSERT_TRUE(document.open(QIODevice::ReadOnly));
        for (const QRegularExpressionMatch &match : use.globalMatch(QString::fromUtf8(document.readAll()))) {
            ++uses;
            const QObject &root = match.captured(1) == u"layout" ? static_cast<const QObject &>(layout) : state;
            const auto *inner = root.property(match.captured(2).toUtf8()).value<QObject *>();
            const bool known = inner && match.hasCaptured(3) ? hasMember(*inner, match.captured(3))
                                                             : hasMember(root, match.captured(2));
            EXPECT_TRUE(known) << qPrintable(match.captured() + u" in "_s + document.fileName());
        }
    }
    EXPECT_GT(uses, 0);
}

// A binding to a property without a working signal shows its first value for ever.
TEST(OperatorState, EveryPropertyIsReadableAndAnnouncesItsChange)
{
    KestQtQuickOperatorState state;
    const QMetaObject *meta = state.metaObject();
    for (int i = QObject::staticMetaObject.propertyCount(); i < meta->propertyCount(); ++i) {
        const QMetaProperty property = meta->property(i);
        EXPECT_TRUE(property.read(&state).isValid()) << property.name();
        EXPECT_TRUE(property.isConstant() || property.hasNotifySignal()) << property.name();
    }
}

TEST(OperatorState, WindowCanCallFeaturesByName)
{
    KestQtQuickOperatorState state;
    state.setProperty("themePreset", u"lcars"_s);
    EXPECT_EQ(state.property("skinPreset").toString(), u"lcars"_s);
    QVariantList ids;
    EXPECT_TRUE(QMetaObject::invokeMethod(&state, "removeQueueEntries", ids));
    EXPECT_TRUE(QMetaObject::invokeMethod(&state, "requestPlaybackSeek", 1.0));
}

// A feature that needs another at its start works until somebody moves a line.
TEST(OperatorState, FeaturesStartInAnyOrder)
{
    const auto first = values(KestQtQuickOperatorState());
    QList<QMap<QByteArray, QVariant>> shuffled;
    for (unsigned seed = 1; seed <= 8; ++seed) {
        shuffled.append(values(KestQtQuickOperatorState(
            [seed](std::vector<Feature *> &features) { std::ranges::shuffle(features, std::mt19937(seed)); })));
    }
    const auto last = values(KestQtQuickOperatorState());
    for (const auto &[name, value] : first.asKeyValueRange()) {
        if (last[name] != value) // a time, or a fresh id
            continue;
        for (const auto &other : std::as_const(shuffled))
            EXPECT_EQ(other[name], value) << name.constData();
    }
}
