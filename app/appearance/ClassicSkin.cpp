#include "appearance/ClassicSkin.h"

#include "appearance/ColorRules.h"
#include "base/Literals.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>
#include <QRegularExpression>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QStringList bitmaps{u"main.bmp"_s, u"pledit.bmp"_s, u"eqmain.bmp"_s, u"cbuttons.bmp"_s, u"titlebar.bmp"_s};
const QString playlistText = u"pledit.txt"_s, visualiserText = u"viscolor.txt"_s;

constexpr qint64 maximumPixels = 4'000'000; // a bitmap of 64 bytes may claim any size
constexpr qsizetype maximumText = 64 << 10;
constexpr int samplesPerSide = 64;

QString hex(const QColor &color)
{
    return color.name().toUpper();
}

QImage decodeBitmap(const QByteArray &bytes)
{
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer, "BMP");
    reader.setAutoDetectImageFormat(false);
    const QSize size = reader.size();
    if (size.isEmpty() || qint64(size.width()) * size.height() > maximumPixels)
        return {};
    return reader.read().convertToFormat(QImage::Format_RGB32);
}

QList<QColor> pixelSamples(const QImage &image)
{
    QList<QColor> samples;
    for (int y = 0; y < image.height(); y += std::max(1, image.height() / samplesPerSide)) {
        for (int x = 0; x < image.width(); x += std::max(1, image.width() / samplesPerSide))
            samples.append(image.pixelColor(x, y));
    }
    return samples;
}

QStringList linesOf(const QByteArray &text)
{
    return QString::fromLatin1(text.left(maximumText)).replace(u'\r', u'\n').split(u'\n', Qt::SkipEmptyParts);
}

QList<QColor> viscolorColors(const QByteArray &text)
{
    static const QRegularExpression pattern(uR"(^\s*(\d{1,3})\s*,\s*(\d{1,3})\s*,\s*(\d{1,3}))"_s);
    QList<QColor> colors;
    for (const QString &line : linesOf(text)) {
        const QRegularExpressionMatch match = pattern.match(line);
        const auto channel = [&](int number) { return std::min(match.captured(number).toInt(), 255); };
        if (match.hasMatch())
            colors.append(QColor(channel(1), channel(2), channel(3)));
    }
    return colors;
}

QString pleditColor(const QStringList &lines, const QString &key, const QString &fallback)
{
    const QRegularExpression pattern(uR"(^\s*%1\s*=\s*(#[0-9A-Fa-f]{6}))"_s.arg(QRegularExpression::escape(key)));
    for (const QString &line : lines) {
        if (const QRegularExpressionMatch match = pattern.match(line); match.hasMatch())
            return match.captured(1).toUpper();
    }
    return fallback;
}

struct Tones
{
    QString darkest = u"#15171B"_s, lightest = u"#F5F7FA"_s, average = u"#242A32"_s;
};

Tones tonesOf(const QList<QColor> &samples)
{
    if (samples.isEmpty())
        return {};
    qint64 red = 0, green = 0, blue = 0;
    for (const QColor &sample : samples) {
        red += sample.red();
        green += sample.green();
        blue += sample.blue();
    }
    const qint64 count = samples.size();
    return {hex(std::ranges::min(samples, {}, relativeLuminance)),
            hex(std::ranges::max(samples, {}, relativeLuminance)),
            hex(QColor(int(red / count), int(green / count), int(blue / count)))};
}

} // namespace

SkinArchive readClassicSkin(const QUrl &url)
{
    if (!url.isLocalFile())
        return {{}, u"Winamp skins must be dropped from a local file or folder"_s};
    const QFileInfo dropped(url.toLocalFile());
    if (!dropped.exists())
        return {{}, u"Dropped Winamp skin was not found"_s};
    SkinArchive skin;
    if (dropped.isDir()) {
        for (const QString &name : bitmaps + QStringList{playlistText, visualiserText}) {
            if (const QByteArray bytes = readSkinFolderFile(dropped.filePath(), name); !bytes.isEmpty())
                skin.files.insert(name, bytes);
        }
    } else if (const QString suffix = dropped.suffix().toLower(); suffix == u"wsz" || suffix == u"zip") {
        skin = readSkinArchive(dropped.absoluteFilePath());
    } else {
        return {{}, u"Drop a classic Winamp .wsz, .zip, or extracted skin folder"_s};
    }
    const bool classic =
        skin.files.contains(bitmaps[0]) || skin.files.contains(bitmaps[1]) || skin.files.contains(playlistText);
    if (skin.error.isEmpty() && !classic)
        return {{}, u"Dropped skin does not look like a classic Winamp skin"_s};
    return skin;
}

QVariantMap classicSkinPalette(const SkinFiles &files)
{
    const QList<QColor> visualiser = viscolorColors(files.value(visualiserText));
    QList<QColor> samples;
    for (const QString &name : bitmaps)
        samples += pixelSamples(decodeBitmap(files.value(name)));
    samples += visualiser;
    const Tones tones = tonesOf(samples);
    QColor vivid = mostVividColor(samples, QColor(0x4F9BFF));
    if (visualiser.size() > 2)
        vivid = mostVividColor(visualiser, vivid);

    const QStringList playlist = linesOf(files.value(playlistText));
    const QString canvas = pleditColor(playlist, u"NormalBG"_s, tones.darkest);
    const QString text = pleditColor(playlist, u"Normal"_s, tones.lightest);
    const QString accent = pleditColor(playlist, u"Current"_s, hex(vivid));
    const QString surface = mixHexColors(canvas, tones.average, 0.42);
    return {{u"canvas"_s, canvas},
            {u"surface"_s, surface},
            {u"raised"_s, mixHexColors(surface, tones.lightest, 0.18)},
            {u"selectionSurface"_s, pleditColor(playlist, u"SelectedBG"_s, mixHexColors(hex(vivid), canvas, 0.35))},
            {u"textPrimary"_s, text},
            {u"accent"_s, accent},
            {u"border"_s, mixHexColors(surface, text, 0.32)},
            {u"textSecondary"_s, mixHexColors(text, canvas, 0.3)},
            {u"success"_s, hex(visualiser.value(14, QColor(0x3CCF91)))},
            {u"warning"_s, hex(visualiser.value(8, QColor(0xF2B84B)))},
            {u"danger"_s, u"#EF5B53"_s},
            {u"geometryPin"_s, text},
            {u"geometryCurve"_s, accent},
            {u"geometryFill"_s, surface}};
}

} // namespace kest::qtquick
