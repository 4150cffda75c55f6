// Every theme can be chosen and read, and an edited one goes with its profile.
#include "selftest/startup/UiSmokeChecks.h"

#include "appearance/Appearance.h"
#include "profiles/DjProfiles.h"
#include "shell/CommandLine.h"

namespace kest::qtquick {

namespace {

constexpr double leastTextContrast = 5, leastBoundaryContrast = 3;

double nested(const QVariantMap &groups, const QString &group, const QString &key)
{
    return groups.value(group).toMap().value(key).toDouble();
}

class ThemeScenes
{
public:
    explicit ThemeScenes(KestQtQuickOperatorState &state) : show(state) {}

    void run()
    {
        for (const char *color : {"#000000", "#FFFFFF", "#777777", "#FF0000", "#00FF00", "#0000FF", "#FFBB77"})
            legible &= automaticTextContrast(color) >= 4.5;
        for (const QString &preset : look.skinPresetOptions()) {
            if (preset != "custom")
                choosePreset(preset);
        }
        chooseEveryTexture();
        editATheme();
        keepItInAProfile();
        look.resetCustomSkin();
        check("resetDefault", look.skinPreset() == "default" && look.chromePreset() == "system");
    }

    SelfTestCheck named;
    bool legible = true;
    QJsonArray audit;

private:
    void choosePreset(const QString &preset)
    {
        look.setAppearanceMode("system");
        look.setSkinPreset(preset);
        const QVariantMap definition = look.themeDefinitionFor(preset), status = look.statusColors();
        const QVariantMap chrome = definition["chrome"].toMap(), skin = definition["skin"].toMap();
        check(detailText("status:%1", preset), status["away"] == skin["warning"] &&
                                                   status["ready"] == skin["success"] &&
                                                   status["error"] == skin["danger"]);
        check(detailText("preset:%1", preset), look.skinPreset() == preset && look.chromePreset() == chrome["preset"] &&
                                                   look.chromeShading() == chrome["shading"].toDouble() &&
                                                   look.accentColor() == skin["accent"]);
        for (const QString &mode : QStringList{"system", "light", "dark"}) {
            look.setAppearanceMode(mode);
            look.setSkinPreset(preset);
            check(detailText("mode:%1:%2", preset, mode), look.appearanceMode() == mode);
            if (preset == "windowsXP") {
                const QVariantMap colors = mode == "dark" ? definition["darkSkin"].toMap() : skin;
                check(detailText("windowsXP:%1", mode),
                      look.canvasColor() == colors["canvas"] && look.surfaceColor() == colors["surface"]);
            }
            auditContrast(preset, mode);
        }
    }

    void auditContrast(const QString &preset, const QString &mode)
    {
        const double text =
            leastContrast({look.textPrimaryColor(), look.textSecondaryColor(), look.themeTextColor("#ffb86b"),
                           look.themeTextColor("#ff7b72"), look.themeTextColor("#63d471")});
        const double boundary = leastContrast({look.borderColor()});
        const QString sunken = look.sunkenSurfaceColor();
        const double chit = automaticTextContrast(look.accentColor()), sunkenText = automaticTextContrast(sunken);
        const auto adjusted = [&](const QString &color) {
            return look.contrastRatio(look.contrastColor(color, sunken, 5.15), sunken);
        };
        legible &=
            boundary >= leastBoundaryContrast && std::min({text, chit, sunkenText, adjusted(look.textPrimaryColor()),
                                                           adjusted(look.textSecondaryColor())}) >= leastTextContrast;
        audit.append(QJsonObject{{"theme", preset},
                                 {"mode", mode},
                                 {"textMinimum", text},
                                 {"boundaryMinimum", boundary},
                                 {"chitRatio", chit},
                                 {"sunkenSurface", sunken},
                                 {"sunkenTextRatio", sunkenText}});
    }

    void chooseEveryTexture()
    {
        for (const QVariant &option : look.chromeTextureOptions()) {
            const QString texture = option.toMap()["id"].toString(), mode = look.appearanceMode();
            look.setChromeTexture(texture);
            check(detailText("texture:%1", texture), look.chromeTexture() == texture && look.appearanceMode() == mode);
        }
    }

    void editATheme()
    {
        look.setSkinPreset("lcars");
        look.setThemeComponentMetric("JukeboxButton", "radius", 7);
        look.setChromeShading(0.8);
        look.setSkinPreset("lcars");
        check("metricReset", look.themeComponentMetrics().isEmpty() && look.chromeShading() == 0);

        const QString canvas = look.canvasColor();
        look.setCustomSkinColor("accent", "#ABCDEF");
        check("customAccent",
              look.themeBasePreset() == "lcars" && look.canvasColor() == canvas && look.accentColor() == "#ABCDEF");
        editMaterial();
    }

    void editMaterial()
    {
        look.setChromeTexture("softGloss");
        look.setThemeEffectValue("textureOverlay", "opacity", 0.07);
        look.setThemeComponentMetric("ThemeFrame", "railWidth", 36);
    }

    void keepItInAProfile()
    {
        const qsizetype before = profiles.djProfileRows().size();
        profiles.createDJProfile("Theme round trip", {});
        const int index = int(profiles.djProfileRows().size()) - 1;
        const bool created = index == before && index > 0;
        const int row = created ? index : -1; // else the last row is somebody else's
        look.setSkinPreset("lcars");
        look.setCustomSkinColor("accent", "#ABCDEF");
        editMaterial();
        profiles.saveDJProfile(row, "Theme round trip", {}, {});
        load(0);
        look.resetCustomSkin();
        load(row);
        const double opacity = nested(look.themeEffects(), "textureOverlay", "opacity");
        const double rail = nested(look.themeComponentMetrics(), "ThemeFrame", "railWidth");
        check(detailText("roundTrip:created=%1:index=%2:rows=%3:base=%4:texture=%5:accent=%6:opacity=%7:rail=%8",
                         created, index, profiles.djProfileRows().size(), look.themeBasePreset(), look.chromeTexture(),
                         look.accentColor(), opacity, rail),
              created && look.themeBasePreset() == "lcars" && look.chromeTexture() == "softGloss" &&
                  look.accentColor() == "#ABCDEF" && opacity == 0.07 && rail == 36);

        look.setCustomSkinColor("surface", "#112233");
        look.setThemeComponentMetric("JukeboxButton", "radius", 13);
        load(0);
        load(row);
        check("dirtyProfileRestore", look.customSkinColors()["surface"] == "#112233" &&
                                         nested(look.themeComponentMetrics(), "JukeboxButton", "radius") == 13);
        profiles.deleteDJProfile(row, {});
    }

    void load(int row)
    {
        profiles.loadDJProfile(row, {});
        waitForOperatorIdle(show);
    }

    double leastContrast(const QStringList &colors) const
    {
        double least = 21;
        for (const QString &color : colors) {
            for (const QString &surface :
                 {look.canvasColor(), look.surfaceColor(), look.raisedColor(), look.selectionColor()})
                least = std::min(least, look.contrastRatio(color, surface));
        }
        return least;
    }
    double automaticTextContrast(const QString &color) const
    {
        return look.contrastRatio(look.surfaceTextColor(color), color);
    }
    void check(const QString &name, bool passed) { recordCheck(named, passed, name); }

    KestQtQuickOperatorState &show;
    Appearance &look = *show.appearance;
    DjProfiles &profiles = *show.profiles;
};

} // namespace

void applyRequestedTheme(KestQtQuickOperatorState &show, const StartupOptions &options)
{
    if (options.themePreset.isEmpty())
        return;
    Appearance &look = *show.appearance;
    look.setSkinPreset(options.themePreset);
    look.setAppearanceMode(look.themeDefinitionFor(options.themePreset).value("mode", "dark").toString());
    if (options.themeMode == "light" || options.themeMode == "dark")
        look.setAppearanceMode(options.themeMode);
}

void runThemeSmoke(KestQtQuickOperatorState &show, const StartupOptions &options, UiSmokeResults &results)
{
    ThemeScenes scenes(show);
    scenes.run();
    applyRequestedTheme(show, options);
    const Appearance &look = *show.appearance;
    results.theme = {scenes.named.passed,
                     detailText("requested=%1 modeArg=%2 finalSkin=%3 finalMode=%4 base=%5 chrome=%6 accent=%7",
                                options.themePreset, options.themeMode, look.skinPreset(), look.appearanceMode(),
                                look.themeBasePreset(), look.chromePreset(), look.accentColor())};
    if (!scenes.named.passed)
        results.theme.detail += detailText(" failures=%1", scenes.named.failures.join(u','));
    results.contrast = {scenes.legible};
    results.contrastAudit = scenes.audit;
}

} // namespace kest::qtquick
