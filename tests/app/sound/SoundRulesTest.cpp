#include "SoundServer.h"
#include "base/Literals.h"
#include "operator/KestQtQuickOperatorState.h"
#include "sound/AudioOutputRows.h"
#include "sound/LevelMeter.h"
#include "sound/SampleConversion.h"
#include "sound/VolumeRamp.h"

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

TEST(VolumeRamp, ReachesEveryVolumeWithoutAStairAndCutsLast)
{
    VolumeRamp ramp;
    ramp.jumpTo(0.2);
    double last = 0.2 * 2.5, largestStep = 0;
    for (const double volume : {0.2, 1.0, 0.3, 0.35, 0.0}) {
        ramp.moveTo(volume, 48000);
        std::vector<float> sound(2 * 2000, 2.5f); // less than a ramp: the next step of a fade comes early
        ramp.apply(sound, 2);
        for (std::size_t i = 0; i < sound.size(); i += 2) {
            largestStep = std::max(largestStep, std::abs(sound[i] - last));
            last = double(sound[i]);
            ASSERT_EQ(sound[i], sound[i + 1]);
            ASSERT_LE(sound[i], 1);
        }
    }
    EXPECT_LT(largestStep, 0.002);
    std::vector<float> rest(2 * 2400, 2.5f);
    ramp.apply(rest, 2);
    EXPECT_EQ(rest.back(), 0);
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
            lines.append(row[u"title"_s].toString() + (row[u"selected"_s].toBool() ? u" selected"_s : QString()) +
                         (row[u"default"_s].toBool() ? u" default"_s : QString()) +
                         (row[u"connected"_s].toBool() ? QString() : u" missing"_s));
        }
        return lines.join(u", "_s);
    };
    EXPECT_EQ(summary(QString()), u"System Default, System Default selected default, first default, second"_s);
    EXPECT_EQ(summary(u" second "_s), u"second, System Default default, first default, second selected"_s);

    const QByteArray module = server.addOutput(u"third"_s);
    EXPECT_TRUE(QTest::qWaitFor([&] { return summary(u"third"_s).startsWith(u"third,"_s); }));
    server.removeOutput(module);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return summary(u"third"_s) == u"Saved output unavailable, System Default default, first default, second, "
                                      "Saved output unavailable selected missing"_s;
    }));
}

TEST(AudioOutputs, ChoiceOutlivesItsDevice)
{
    SoundServer &server = SoundServer::instance();
    QByteArray module = server.addOutput(u"third"_s);
    KestQtQuickOperatorState state;
    const auto text = [&](const char *property) { return state.property(property).toString(); };
    const auto isNamed = [&](const char *name) {
        return QTest::qWaitFor([&] { return text("audioOutputDeviceName") == QLatin1String(name); });
    };
    state.setProperty("audioOutputDeviceId", u" third "_s);
    EXPECT_EQ(text("audioOutputDeviceId"), u"third"_s);
    EXPECT_EQ(text("status"), u"Audio output set to third"_s);
    server.removeOutput(module);
    EXPECT_TRUE(isNamed("Saved output unavailable"));
    module = server.addOutput(u"third"_s);
    EXPECT_TRUE(isNamed("third"));
    state.setProperty("audioOutputDeviceId", QString());
    EXPECT_EQ(text("status"), u"Audio output follows System Default"_s);
    EXPECT_TRUE(isNamed("System Default"));
    server.removeOutput(module);
}

TEST(AudioOutputs, SelectionNamesWhatChanged)
{
    const auto other = audioOutputSelection(u"a"_s, u" b "_s, u"Stage"_s);
    EXPECT_TRUE(other.changed);
    EXPECT_EQ(other.deviceId, u"b"_s);
    EXPECT_EQ(other.statusText, u"Audio output set to Stage"_s);
    EXPECT_FALSE(audioOutputSelection(u"a"_s, u"a "_s, {}).changed);
    EXPECT_EQ(audioOutputSelection(u"a"_s, {}, {}).statusText, u"Audio output follows System Default"_s);
}

} // namespace
