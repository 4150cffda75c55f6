#include "SoundServer.h"
#include "operator/KestQtQuickOperatorState.h"
#include "sound/AudioOutputRows.h"
#include "sound/LevelMeter.h"
#include "sound/SampleConversion.h"

using namespace kest::qtquick;

namespace {

template <typename Sample>
float asFloat(QAudioFormat::SampleFormat sampleFormat, Sample sample)
{
    QAudioFormat format;
    format.setSampleRate(48000);
    format.setChannelCount(1);
    format.setSampleFormat(sampleFormat);
    std::vector<float> scratch;
    const QAudioBuffer buffer(QByteArray(reinterpret_cast<const char *>(&sample), sizeof sample), format);
    return floatSamples(buffer, scratch)[0];
}

TEST(SampleConversion, EveryFormatHasTheSameFullScale)
{
    EXPECT_EQ(asFloat<quint8>(QAudioFormat::UInt8, 128), 0);
    EXPECT_EQ(asFloat<quint8>(QAudioFormat::UInt8, 0), -1);
    EXPECT_EQ(asFloat<qint16>(QAudioFormat::Int16, 16384), 0.5f);
    EXPECT_EQ(asFloat<qint32>(QAudioFormat::Int32, -(1 << 30)), -0.5f);
    EXPECT_EQ(asFloat<float>(QAudioFormat::Float, 0.25f), 0.25f);
    EXPECT_THROW(asFloat<float>(QAudioFormat::Unknown, 0), std::invalid_argument);
}

TEST(LevelMeter, ToneLightsItsOwnBand)
{
    std::vector<double> mono(2400);
    for (std::size_t i = 0; i < mono.size(); ++i)
        mono[i] = std::sin(double(i) * 2 * M_PI * 2000 / 48000);
    const BandLevels levels = bandLevels(mono, 48000);
    EXPECT_NEAR(levels[9], 0.916, 0.001);
    for (const std::size_t other : {0, 3, 6, 12, 14})
        EXPECT_LT(levels[other], 0.5) << other;
    EXPECT_EQ(bandLevels(std::vector<double>(2400), 48000), BandLevels{});
    EXPECT_DOUBLE_EQ(smoothedLevel(0.5, 1), 0.9);
    EXPECT_DOUBLE_EQ(smoothedLevel(0.5, 0), 0.36);
}

TEST(AudioOutputs, RowsShowDevicesAndTheChoice)
{
    SoundServer &server = SoundServer::instance();
    const auto summary = [](const QString &id) {
        const AudioOutputRows rows = audioOutputDeviceRows(id);
        QStringList lines{rows.deviceName};
        for (const QVariant &option : rows.options) {
            const QVariantMap row = option.toMap();
            lines.append(row[QStringLiteral("title")].toString() +
                         (row[QStringLiteral("selected")].toBool() ? QStringLiteral(" selected") : QString()) +
                         (row[QStringLiteral("default")].toBool() ? QStringLiteral(" default") : QString()) +
                         (row[QStringLiteral("connected")].toBool() ? QString() : QStringLiteral(" missing")));
        }
        return lines.join(QStringLiteral(", "));
    };
    EXPECT_EQ(summary(QString()),
              QStringLiteral("System Default, System Default selected default, first default, second"));
    EXPECT_EQ(summary(QStringLiteral(" second ")),
              QStringLiteral("second, System Default default, first default, second selected"));

    const QByteArray module = server.addOutput(QStringLiteral("third"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return summary(QStringLiteral("third")).startsWith(QStringLiteral("third,")); }));
    server.removeOutput(module);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return summary(QStringLiteral("third")) ==
               QStringLiteral("Saved output unavailable, System Default default, first default, second, "
                              "Saved output unavailable selected missing");
    }));
}

TEST(AudioOutputs, ChoiceOutlivesItsDevice)
{
    SoundServer &server = SoundServer::instance();
    QByteArray module = server.addOutput(QStringLiteral("third"));
    KestQtQuickOperatorState state;
    const auto text = [&](const char *property) { return state.property(property).toString(); };
    const auto isNamed = [&](const char *name) {
        return QTest::qWaitFor([&] { return text("audioOutputDeviceName") == QLatin1String(name); });
    };
    state.setProperty("audioOutputDeviceId", QStringLiteral(" third "));
    EXPECT_EQ(text("audioOutputDeviceId"), QStringLiteral("third"));
    EXPECT_EQ(text("status"), QStringLiteral("Audio output set to third"));
    server.removeOutput(module);
    EXPECT_TRUE(isNamed("Saved output unavailable"));
    module = server.addOutput(QStringLiteral("third"));
    EXPECT_TRUE(isNamed("third"));
    state.setProperty("audioOutputDeviceId", QString());
    EXPECT_EQ(text("status"), QStringLiteral("Audio output follows System Default"));
    EXPECT_TRUE(isNamed("System Default"));
    server.removeOutput(module);
}

TEST(AudioOutputs, SelectionNamesWhatChanged)
{
    const auto other = audioOutputSelection(QStringLiteral("a"), QStringLiteral(" b "), QStringLiteral("Stage"));
    EXPECT_TRUE(other.changed);
    EXPECT_EQ(other.deviceId, QStringLiteral("b"));
    EXPECT_EQ(other.statusText, QStringLiteral("Audio output set to Stage"));
    EXPECT_FALSE(audioOutputSelection(QStringLiteral("a"), QStringLiteral("a "), {}).changed);
    EXPECT_EQ(audioOutputSelection(QStringLiteral("a"), {}, {}).statusText,
              QStringLiteral("Audio output follows System Default"));
}

} // namespace
