// What the theme editor promises: every control changes what is painted, a preview costs little, and nothing is stored
// before the control is let go.
#include "appearance/Appearance.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"
#include "settings/Settings.h"

#include <QImage>
#include <QQmlProperty>
#include <QQuickItem>
#include <QQuickWindow>
#include <QSettings>

#include <memory>

namespace kest::qtquick {

namespace {

/// The surface behind the queue, and what was heard and seen of it.
struct Material
{
    explicit Material(Workflow &scriptedNight) : night(scriptedNight)
    {
        auto &show = night.operatorState;
        QObject::connect(&show, &OperatorSignals::changed, &show, [this] { ++broadSignals; });
        QObject::connect(&show, &OperatorSignals::appearanceChanged, &show, [this] { ++appearanceSignals; });
        QObject::connect(&show, &OperatorSignals::statusChanged, &show, [this] { ++statusSignals; });
    }

    Workflow &night;
    int broadSignals = 0;
    int appearanceSignals = 0;
    int statusSignals = 0;
    QImage baseline;
    bool comparing = false; ///< Pictures are taken only while a step waits for a change: they are slow.

    void forgetSignals() { broadSignals = appearanceSignals = statusSignals = 0; }
    QQuickItem *surface() const { return night.quickItem("queueMaterial"); }
    void setLayer(const char *layer, const char *motion) const
    {
        if (QQuickItem *item = surface()) {
            item->setProperty("materialLayer", layer);
            item->setProperty("motionResponse", motion);
        }
    }
    /// For good: the moving light alone would pass for any other change.
    void holdLightStill() const
    {
        if (QQuickItem *item = surface())
            QQmlProperty::write(item, "liveAmplitude", 0); // unlike setProperty, it ends the binding
    }
    /// Without the live light, which would pass for the effect of any change, and with the trim that a panel leaves
    /// out.
    void calmDown() const
    {
        setLayer("base", "responsive");
        if (QQuickItem *item = surface())
            item->setProperty("drawTrim", true);
    }

    QImage picture() const
    {
        const QQuickItem *item = surface();
        if (!item)
            return {};
        const QImage window = night.window()->grabWindow();
        const double scale = double(window.width()) / night.window()->width();
        const QPointF corner = item->mapToScene({0, 0}) * scale;
        return window.copy(qRound(corner.x()), qRound(corner.y()), qRound(item->width() * scale),
                           qRound(item->height() * scale));
    }

    /// Null when the surface does not come to rest.
    QImage stillPicture() const
    {
        QImage last;
        QElapsedTimer unchanged;
        const bool rests = night.waitFor([&] {
            if (const QImage now = picture(); now != last || !unchanged.isValid()) {
                last = now;
                unchanged.start();
                return false;
            }
            return unchanged.hasExpired(250);
        });
        return rests ? last : QImage();
    }

    QJsonObject observe() const
    {
        const QQuickItem *item = surface();
        const auto text = [item](const char *name) { return item ? item->property(name).toString() : QString(); };
        const auto number = [item](const char *name) { return item ? item->property(name).toDouble() : -1.0; };
        const QSettings store;
        const auto stored = [&store](const char *key) { return store.value(key, -1).toDouble(); };
        const Appearance &look = *night.operatorState.appearance;
        return {{"materialFound", item != nullptr},
                {"materialLayer", text("materialLayer")},
                {"motionResponse", text("motionResponse")},
                {"texture", text("resolvedTexture")},
                {"strength", number("textureStrength")},
                {"textureContrast", number("textureContrast")},
                {"stateApplicationFontSize", look.applicationFontSize()},
                {"stateInterfacePanelFontSize", look.interfacePanelControlFontSize()},
                {"stateInterfaceControlHeight", look.interfaceControlHeight()},
                {"stateInterfaceControlWidthScale", look.interfaceControlWidthScale()},
                {"stateChromeThickness", look.chromeThickness()},
                {"settingsInterfacePanelFontSize", stored("interface/panelControlFontSize")},
                {"settingsInterfaceControlHeight", stored("interface/controlHeight")},
                {"settingsInterfaceControlWidthScale", stored("interface/controlWidthScale")},
                {"settingsChromeThickness", stored("appearance/chromeThickness")},
                {"lastMaterialBroadSignals", broadSignals},
                {"lastMaterialAppearanceSignals", appearanceSignals},
                {"lastMaterialStatusSignals", statusSignals},
                {"materialPixelsChanged", comparing && !baseline.isNull() && picture() != baseline}};
    }
};

using SharedMaterial = std::shared_ptr<Material>;
using Change = std::function<void(Appearance &)>;

void addCapture(Workflow &night, const SharedMaterial &material, const QString &name)
{
    night.addStep(name, {}, [material] {
        material->comparing = false;
        material->baseline = material->stillPicture();
    });
}

/// Prepares the surface, remembers it, and expects the change to be visible.
void addVisibleChange(Workflow &night, const SharedMaterial &material, const QString &parameter, const Change &prepare,
                      const Change &change)
{
    Appearance &look = *night.operatorState.appearance;
    night
        .addStep("Prepare " + parameter, {},
                 [&look, material, prepare] {
                     material->comparing = false;
                     prepare(look);
                 })
        .holdMs = 300;
    addCapture(night, material, "Capture " + parameter + " baseline");
    night.addStep(parameter + " changes rendered material", {{"materialPixelsChanged", true}},
                  [&look, material, change] {
                      change(look);
                      material->comparing = true;
                  });
}

void chooseTextures(Workflow &night, const SharedMaterial &material)
{
    Appearance &look = *night.operatorState.appearance;
    night
        .addStep("Plain Windows 10 surface has no texture",
                 {{"materialFound", true}, {"texture", "none"}, {"strength", 0}},
                 [&look] {
                     look.setSkinPreset("windows10");
                     look.setAppearanceMode("dark");
                 })
        .holdMs = 300;
    addCapture(night, material, "Capture plain surface");
    night.addStep("Choosing a texture on a plain preset paints it",
                  {{"texture", "brushedMetal"}, {"materialPixelsChanged", true}}, [&look, material] {
                      look.setChromeTexture("brushedMetal");
                      material->comparing = true;
                  });
    night.addStep("Explicit zero opacity remains zero", {{"strength", 0}}, [&look, material] {
        material->comparing = false;
        look.setThemeEffectValue("textureOverlay", "opacity", 0);
    });
    night.addStep("Explicit zero contrast remains zero", {{"textureContrast", 0}},
                  [&look] { look.setThemeEffectValue("textureOverlay", "contrast", 0); });
    night
        .addStep("Prepare layered Mica surface", {{"texture", "micaNoise"}, {"materialLayer", "base"}},
                 [&look, material] {
                     look.setSkinPreset("windows11");
                     material->setLayer("base", "responsive");
                     material->holdLightStill();
                 })
        .holdMs = 300;
    addCapture(night, material, "Capture base Mica layer");
    night.addStep("Active Mica layer visibly lifts the same surface",
                  {{"materialLayer", "active"}, {"motionResponse", "live"}, {"materialPixelsChanged", true}},
                  [material] {
                      material->setLayer("active", "live");
                      material->comparing = true;
                  });
}

std::function<void()> storing(Workflow &night)
{
    return [&settings = *night.operatorState.settings] { settings.flushControlSettings(); };
}

void previewChromeWithoutStoring(Workflow &night, const SharedMaterial &material)
{
    Appearance &look = *night.operatorState.appearance;
    const auto store = storing(night);
    night.addStep("Prepare delayed chrome persistence", {{"stateChromeThickness", 1}, {"settingsChromeThickness", 1}},
                  [&look, material] {
                      material->comparing = false;
                      material->calmDown();
                      look.setSkinPreset("starTrek");
                      look.setChromeTexture("none");
                      look.setChromeThickness(1);
                      look.saveThemeEditorSettings();
                  });
    night.addStep("Chrome thickness preview delays settings write",
                  {{"stateChromeThickness", 5},
                   {"settingsChromeThickness", 1},
                   {"lastMaterialBroadSignals", 0},
                   {"lastMaterialAppearanceSignals", 1}},
                  [&look, material] {
                      material->forgetSignals();
                      look.setChromeThickness(5);
                  });
    night.addStep("Flushing controls persists delayed chrome write",
                  {{"stateChromeThickness", 5}, {"settingsChromeThickness", 5}}, store);
    night.addStep("Application font preview avoids broad invalidation",
                  {{"stateApplicationFontSize", 19},
                   {"lastMaterialBroadSignals", 0},
                   {"lastMaterialAppearanceSignals", 1},
                   {"lastMaterialStatusSignals", 1}},
                  [&look, store, material] {
                      look.setApplicationFontSize(18);
                      store();
                      material->forgetSignals();
                      look.setApplicationFontSize(19);
                  });
}

void previewSizesWithoutStoring(Workflow &night, const SharedMaterial &material)
{
    Appearance &look = *night.operatorState.appearance;
    const auto store = storing(night);
    const auto sizes = [&look](int font, int height, double width) {
        look.setInterfacePanelControlFontSize(font);
        look.setInterfaceControlHeight(height);
        look.setInterfaceControlWidthScale(width);
    };
    night.addStep("Prepare interface sizing persistence",
                  {{"stateInterfacePanelFontSize", 18},
                   {"stateInterfaceControlHeight", 40},
                   {"stateInterfaceControlWidthScale", 1.1},
                   {"settingsInterfacePanelFontSize", 18},
                   {"settingsInterfaceControlHeight", 40},
                   {"settingsInterfaceControlWidthScale", 1.1}},
                  [sizes, store] {
                      sizes(18, 40, 1.1);
                      store();
                  });
    night.addStep("Interface sizing preview avoids broad invalidation",
                  {{"stateInterfacePanelFontSize", 20},
                   {"stateInterfaceControlHeight", 44},
                   {"stateInterfaceControlWidthScale", 1.25},
                   {"settingsInterfacePanelFontSize", 18},
                   {"settingsInterfaceControlHeight", 40},
                   {"settingsInterfaceControlWidthScale", 1.1},
                   {"lastMaterialBroadSignals", 0},
                   {"lastMaterialAppearanceSignals", 3},
                   {"lastMaterialStatusSignals", 3}},
                  [sizes, material] {
                      material->forgetSignals();
                      sizes(20, 44, 1.25);
                  });
    night.addStep("Flushing controls persists delayed interface sizing",
                  {{"stateInterfacePanelFontSize", 20},
                   {"stateInterfaceControlHeight", 44},
                   {"stateInterfaceControlWidthScale", 1.25},
                   {"settingsInterfacePanelFontSize", 20},
                   {"settingsInterfaceControlHeight", 44},
                   {"settingsInterfaceControlWidthScale", 1.25}},
                  store);
}

void changeEveryParameter(Workflow &night, const SharedMaterial &material)
{
    const std::pair<const char *, const char *> effects[] = {{"light", "intensity"},
                                                             {"material", "reflectivity"},
                                                             {"material", "roughness"},
                                                             {"material", "edgeWear"},
                                                             {"highlight", "opacity"}};
    for (const auto &[group, parameter] : effects) {
        const auto set = [group, parameter](double value) {
            return [=](Appearance &look) { look.setThemeEffectValue(group, parameter, value); };
        };
        const auto prepare = [setLow = set(0)](Appearance &look) {
            look.setSkinPreset("starTrek");
            look.setChromeTexture("none");
            look.setChromeShading(1);
            look.setThemeEffectValue("light", "intensity", 0.8);
            look.setThemeEffectValue("material", "reflectivity", 0.8);
            look.setThemeEffectValue("material", "roughness", 0.2);
            setLow(look);
        };
        addVisibleChange(night, material, parameter, prepare, set(1));
    }

    const std::pair<const char *, Change> chrome[] = {
        {"trim", [](Appearance &look) { look.setChromeTrim("turquoise"); }},
        {"thickness", [](Appearance &look) { look.setChromeThickness(5); }},
        {"shading", [](Appearance &look) { look.setChromeShading(1); }}};
    const Change prepare = [](Appearance &look) {
        look.setSkinPreset("starTrek");
        look.setChromeTexture("none");
        look.setChromeThickness(1);
        look.setChromeShading(0.2);
        look.setChromeTrim("gold");
    };
    for (const auto &[parameter, change] : chrome)
        addVisibleChange(night, material, parameter, prepare, change);
}

} // namespace

void materialContract(Workflow &night, const NightClips &)
{
    const auto material = std::make_shared<Material>(night);
    night.extraObserver = [material] { return material->observe(); };
    chooseTextures(night, material);
    previewChromeWithoutStoring(night, material);
    previewSizesWithoutStoring(night, material);
    changeEveryParameter(night, material);
    night.addStep("Reselecting a plain preset clears material overrides",
                  {{"texture", "none"}, {"strength", 0}, {"textureContrast", 0}}, [&night, material] {
                      material->comparing = false;
                      night.operatorState.appearance->setSkinPreset("windowsXP");
                  });
}

} // namespace kest::qtquick
