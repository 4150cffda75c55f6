// Classic skins, made with a real ZIP tool and then spoilt.
#include "appearance/Appearance.h"
#include "appearance/ClassicSkin.h"
#include "appearance/ColorRules.h"
#include "operator/KestQtQuickOperatorState.h"
#include "platform/SafeFiles.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>
#include <QtEndian>

#include <random>
#include <sys/stat.h>

using namespace kest::qtquick;

namespace {

QByteArray bitmap(QColor left, QColor right)
{
    QImage image(2, 1, QImage::Format_RGB32);
    image.setPixelColor(0, 0, left);
    image.setPixelColor(1, 0, right);
    QBuffer buffer;
    image.save(&buffer, "BMP");
    return buffer.data();
}

struct Skin : testing::Test
{
    QTemporaryDir folder;
    const QByteArray playlist =
        "[Text]\r\nnormal=#111111\r\nNormalBG = #000000\r\nNormal=#00ff00\r\n" + QByteArray(200, ';');

    QByteArray zipped(const QString &level)
    {
        EXPECT_TRUE(replaceWholeFile(folder.filePath("skin/PLEDIT.TXT"), playlist));
        QProcess zip;
        zip.setWorkingDirectory(folder.path());
        zip.start("zip", {"-q", "-X", level, "skin.WSZ", "skin/PLEDIT.TXT"});
        EXPECT_TRUE(zip.waitForFinished() && zip.exitCode() == 0);
        return readWholeFile(folder.filePath("skin.WSZ"), 1 << 20).bytes;
    }
};

} // namespace

TEST_F(Skin, BecomesTheCustomThemeFromAnArchiveOrAFolder)
{
    KestQtQuickOperatorState state;
    Appearance &appearance = *state.appearance;
    for (const auto &[level, name] : {std::pair{"-0", "skin.WSZ"}, {"-9", "skin.WSZ"}, {"-9", "skin"}}) {
        appearance.setSkinPreset("fifties");
        appearance.setThemeEffectValue("light", "intensity", 1);
        zipped(level);
        appearance.importClassicWinampSkin(QUrl::fromLocalFile(folder.filePath(name)));
        EXPECT_EQ(state.property("status"), "Imported classic Winamp skin as a custom theme");
        EXPECT_EQ(appearance.skinPreset() + appearance.themeBasePreset() + appearance.chromeTexture(),
                  "customdefaultautomatic");
        EXPECT_EQ(appearance.customSkinColors()["textPrimary"], "#00FF00");
        EXPECT_TRUE(appearance.themeEffects().isEmpty());
    }
    appearance.setSkinPreset("fifties");
    ASSERT_EQ(mkfifo(qPrintable(folder.filePath("pipe.wsz")), 0600), 0);
    const std::pair<QUrl, const char *> refused[] = {
        {QUrl("https://example.org/a.wsz"), "Winamp skins must be dropped from a local file or folder"},
        {QUrl::fromLocalFile(folder.filePath("gone.wsz")), "Dropped Winamp skin was not found"},
        {QUrl::fromLocalFile(folder.filePath("skin/PLEDIT.TXT")),
         "Drop a classic Winamp .wsz, .zip, or extracted skin folder"},
        {QUrl::fromLocalFile(folder.filePath("pipe.wsz")), "Skin archive could not be opened"},
        {QUrl::fromLocalFile(folder.path()), "Dropped skin does not look like a classic Winamp skin"}};
    for (const auto &[url, status] : refused) {
        appearance.importClassicWinampSkin(url);
        EXPECT_EQ(state.property("status"), status);
        EXPECT_EQ(appearance.skinPreset(), "fifties");
    }
    appearance.setSkinPreset("default");
}

TEST_F(Skin, DamagedArchivesAreRefusedWithTheirReason)
{
    const QByteArray good = zipped("-9");
    const qsizetype central = good.indexOf("PK\1\2"), end = good.size() - 22;
    const struct
    {
        qsizetype at;
        QByteArray bytes;
        const char *error;
    } cases[] = {
        {end, "QK", "Skin archive is not a readable ZIP/WSZ file"},
        {end + 10, "\x81", "Skin archive directory is not supported"},
        {end + 16, "\xff\xff\xff\xff", "Skin archive directory is not supported"},
        {end + 10, "\2", "Skin archive directory is damaged"},
        {central + 8, "\1", "Skin archive contains unsupported entries"},
        {central + 42, "\xf0\xff\xff\xff", "Skin archive contains unsupported entries"},
        {0, "QK", "Skin archive file headers are damaged"},
        {central + 20, "\xff\xff\xff\xff", "Skin archive entry data is damaged"},
        {central - 9, "zz", "Skin archive failed integrity checks"},
        {central + 10, "\x0c", ""}, // a method that we do not know
        {central + 46, "../", ""},
    };
    for (const auto &c : cases) {
        const SkinArchive read = unpackSkinArchive(QByteArray(good).replace(c.at, c.bytes.size(), c.bytes));
        EXPECT_EQ(read.error.toStdString(), c.error) << c.at;
        EXPECT_TRUE(read.files.isEmpty());
    }

    // Nine entries of 8 MiB that share their data.
    QByteArray header = good.sliced(central, end - central), record = good.last(22);
    qToLittleEndian<quint32>(8 << 20, header.data() + 24);
    record[10] = 9;
    EXPECT_EQ(unpackSkinArchive(good.first(central) + header.repeated(9) + record).error, "Skin archive is too large");

    std::mt19937 dice(3);
    for (int round = 0; round < 20000; ++round) {
        QByteArray spoilt = good;
        for (int i = 0; i < 3; ++i)
            spoilt[dice() % spoilt.size()] = char(dice());
        for (const QByteArray &content : unpackSkinArchive(spoilt).files)
            ASSERT_EQ(content, playlist);
    }
}

TEST(SkinPalette, TakesWhatTheSkinHasAndFallsBackForTheRest)
{
    QByteArray giant = bitmap(Qt::red, Qt::red);
    qToLittleEndian<quint32>(8000, giant.data() + 18);
    qToLittleEndian<quint32>(8000, giant.data() + 22);
    const struct
    {
        SkinFiles files;
        const char *canvasTextAccentWarning;
    } cases[] = {
        {{{"main.bmp", "no picture"}, {"pledit.bmp", giant}}, "#15171B #F5F7FA #4F9BFF #F2B84B"},
        {{{"main.bmp", bitmap(Qt::black, Qt::yellow)}}, "#000000 #FFFF00 #FFFF00 #F2B84B"},
        {{{"viscolor.txt", QByteArray("1,1,1 // grey\n-5,0,0\n").repeated(8) + " 300 , 0,0"}},
         "#010101 #FF0000 #FF0000 #FF0000"},
        {{{"pledit.txt", QByteArray(70000, '\n') + "Normal=#123456"}}, "#15171B #F5F7FA #4F9BFF #F2B84B"},
    };
    for (const auto &c : cases) {
        const QVariantMap palette = classicSkinPalette(c.files);
        QStringList roles;
        for (const char *role : {"canvas", "textPrimary", "accent", "warning"})
            roles.append(palette[role].toString());
        EXPECT_EQ(roles.join(u' ').toStdString(), c.canvasTextAccentWarning);
    }
}

TEST(SkinPalette, BlackOnBlackStillReads)
{
    const QVariantMap black =
        classicSkinPalette({{"pledit.txt", "Normal=#000000\nNormalBG=#000000\nSelectedBG=#000000"}});
    const QVariantMap skin =
        deriveEffectiveSkin({.customColors = black, .preset = "custom", .appearanceMode = "system"});
    EXPECT_GE(colorContrastRatio(QColor(skin["textPrimary"].toString()), QColor(skin["surface"].toString())), 4.5);
}
