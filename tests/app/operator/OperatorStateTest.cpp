#include "operator/KestQtQuickOperatorState.h"

#include "base/Literals.h"

#include <gtest/gtest.h>

#include <QMetaProperty>

using namespace kest::qtquick;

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
