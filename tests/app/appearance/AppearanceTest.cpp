#include "appearance/Appearance.h"

#include "appearance/ColorRules.h"
#include "appearance/ThemePresets.h"
#include "operator/KestQtQuickOperatorState.h"
#include "settings/Settings.h"

#include <gtest/gtest.h>

#include <QSignalSpy>

#include <cmath>

using namespace kest::qtquick;

TEST(ColorRules, MixesRoundAndBound)
{
    EXPECT_EQ(mixHexColors("#000000", "#FFFFFF", 0.5), "#808080");
    EXPECT_EQ(mixHexColors("#102030", "#FFFFFF", -1), "#102030");
    EXPECT_EQ(mixHexColors("#000000", "#FFFFFF", std::nan("")), "#808080");
    EXPECT_EQ(mixHexColors("#15171B", "#EFEFEF", 0.88), "#D5D5D6");
}

TEST(ColorRules, MonochromaticSkinOfAnInvalidColor)
{
    const QVariantMap skin = monochromaticSkin("red");
    const struct
    {
        const char *role, *color;
    } cases[] = {{"canvas", "#09131F"}, {"raised", "#193252"},        {"selectionSurface", "#5790DB"},
                 {"border", "#5C88C5"}, {"textSecondary", "#B2D3FF"}, {"accent", "#4F9BFF"}};
    for (const auto &c : cases)
        EXPECT_EQ(skin.value(c.role).toString(), c.color) << c.role;
}

// The promise of every theme: whatever is chosen, its texts can be read.
TEST(Themes, EveryPresetIsReadableInEveryAppearance)
{
    KestQtQuickOperatorState state;
    for (const QString &preset : themePresetIds()) {
        state.appearance->setSkinPreset(preset);
        for (const char *mode : {"light", "dark", "system"}) {
            state.appearance->setAppearanceMode(mode);
            for (const QString &surface : {state.appearance->canvasColor(), state.appearance->raisedColor(),
                                           state.appearance->selectionColor()}) {
                EXPECT_GE(state.appearance->contrastRatio(state.appearance->textPrimaryColor(), surface), 4.5)
                    << preset.toStdString() << mode;
            }
        }
    }
}

TEST(Themes, CustomSkinKeepsTheLookOnScreen)
{
    KestQtQuickOperatorState state;
    Appearance &appearance = *state.appearance;
    appearance.setSkinPreset("macAqua");
    appearance.setAppearanceMode("dark");
    const QString canvas = appearance.canvasColor();
    appearance.setSkinPreset("custom");
    EXPECT_EQ(appearance.canvasColor(), canvas);
    EXPECT_EQ(appearance.themeBasePreset(), "macAqua");
    appearance.setCustomSkinColor("accent", " #ff8800 ");
    EXPECT_EQ(appearance.accentColor(), "#FF8800");
    appearance.setSkinPreset("Default");
    EXPECT_EQ(appearance.skinPreset(), "default");
    EXPECT_EQ(appearance.accentColor(), "#4F9BFF");
}

TEST(Themes, PresetsKeepTheirOwnChromeAcrossARestart)
{
    const struct
    {
        const char *preset, *stored, *kept;
    } cases[] = {{"knightRider", "red", "red"}, {"default", "red", "automatic"}, {"default", "gold", "gold"}};
    for (const auto &c : cases) {
        {
            KestQtQuickOperatorState state;
            state.appearance->setSkinPreset(c.preset);
            state.appearance->settings.chromeTrim = c.stored;
            state.settings->saveSettings();
        }
        EXPECT_EQ(KestQtQuickOperatorState().appearance->chromeTrim(), c.kept) << c.preset << c.stored;
    }
}

TEST(Themes, SlidersAnnounceOnceAndOnlyRealChanges)
{
    KestQtQuickOperatorState state;
    Q_EMIT state.changed();
    QSignalSpy changed(&state, &OperatorSignals::appearanceChanged);
    state.appearance->setThemeEffectValue(" shadow ", "opacity", 0.5);
    state.appearance->setThemeEffectValue("shadow", "opacity", 0.5004);
    state.appearance->setThemeEffectValue("lights", "opacity", 0.5);
    state.appearance->setThemeEffectValue("shadow", "2x", 1);
    EXPECT_EQ(changed.count(), 1);
    state.appearance->setThemeEffectValue("light", "azimuth", 315);
    EXPECT_EQ(state.appearance->themeEffects()["light"].toMap()["azimuth"].toDouble(), 10);
}
