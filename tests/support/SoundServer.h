#pragma once
#include "base/Literals.h"

#include <QAudioBuffer>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <gtest/gtest.h>
#include <memory>
#include <sys/prctl.h>
#include <utility>
#include <vector>

/// Listens to what an output of the sound server plays.
class Listener
{
public:
    enum Memory { Keeps, Forgets };

    explicit Listener(const QString &output, Memory memory = Keeps)
    {
        if (memory == Forgets)
            m_recorder.setStandardOutputFile(QProcess::nullDevice());
        m_recorder.start(u"parec"_s, {u"--device=%1.monitor"_s.arg(output), u"--format=float32le"_s, u"--rate=48000"_s,
                                      u"--channels=1"_s, u"--raw"_s, u"--latency-msec=5"_s});
    }
    ~Listener()
    {
        m_recorder.terminate();
        m_recorder.waitForFinished();
    }

    /// The loudest sample since the last call.
    double loudest()
    {
        double peak = 0;
        const QByteArray bytes = heard();
        for (qsizetype i = 0; i + 4 <= bytes.size(); i += 4) {
            float sample;
            memcpy(&sample, bytes.constData() + i, 4);
            peak = std::max(peak, std::abs(double(sample)));
        }
        return peak;
    }

    /// How long sound still comes out from now on, in milliseconds.
    double ringsFor()
    {
        QElapsedTimer clock;
        clock.start();
        double last = 0;
        while (double(clock.elapsed()) < last + 100 && clock.elapsed() < 5000) {
            QTest::qWait(2);
            if (loudest() > 0.01)
                last = double(clock.elapsed());
        }
        return last;
    }

    /// The frequency of the tones that come out in the next milliseconds; 0 for silence.
    double pitch(int milliseconds)
    {
        heard();
        QTest::qWait(milliseconds);
        const QByteArray bytes = heard();
        std::vector<float> samples(size_t(bytes.size() / 4));
        memcpy(samples.data(), bytes.constData(), size_t(bytes.size()));
        std::vector<double> periods;
        double lastRise = 0;
        float peak = 0;
        for (size_t i = 1; i < samples.size(); ++i) {
            peak = std::max(peak, samples[i]);
            if (samples[i - 1] >= 0 || samples[i] < 0)
                continue;
            const double rise = double(i) - samples[i] / (samples[i] - samples[i - 1]);
            if (std::exchange(peak, 0.0f) > 0.05f)
                periods.push_back(rise - lastRise);
            lastRise = rise;
        }
        std::sort(periods.begin(), periods.end());
        return periods.empty() ? 0 : 48000 / periods[periods.size() / 2];
    }

private:
    QByteArray heard()
    {
        m_recorder.waitForReadyRead(1);
        QByteArray bytes = m_rest + m_recorder.readAll();
        m_rest = bytes.last(bytes.size() % 4);
        bytes.chop(m_rest.size());
        return bytes;
    }

    QProcess m_recorder;
    QByteArray m_rest;
};

/// A sound server of our own with two silent outputs, "first" (the default) and "second".
class SoundServer
{
public:
    static SoundServer &instance()
    {
        static SoundServer server;
        return server;
    }

    /// Runs pactl and returns what it prints.
    QByteArray control(const QStringList &arguments)
    {
        QProcess pactl;
        pactl.start(u"pactl"_s, arguments);
        pactl.waitForFinished();
        return pactl.readAllStandardOutput().trimmed();
    }

    /// A silent output without a listener takes its sound two seconds at a time, unlike any real one.
    QByteArray addOutput(const QString &name)
    {
        const QByteArray module = control({u"load-module"_s, u"module-null-sink"_s, u"sink_name="_s + name,
                                           u"sink_properties=device.description="_s + name});
        if (module.isEmpty())
            return module;
        const QString suspend = u"suspend-sink"_s;
        control({suspend, name, u"1"_s});
        const qsizetype listening = listenersConnected();
        m_listeners.push_back(std::make_unique<Listener>(name, Listener::Forgets));
        for (int i = 0; i < 200 && listenersConnected() <= listening; ++i)
            QTest::qSleep(10);
        control({suspend, name, u"0"_s});
        return module;
    }
    void removeOutput(const QByteArray &module) { control({u"unload-module"_s, QString::fromLatin1(module)}); }
    void setFrozen(bool frozen) { kill(pid_t(m_process.processId()), frozen ? SIGSTOP : SIGCONT); }
    void start()
    {
        m_process.start(u"pulseaudio"_s, {u"-n"_s, u"--daemonize=no"_s, u"--use-pid-file=no"_s,
                                          u"--exit-idle-time=-1"_s, u"--disable-shm=yes"_s, u"-L"_s,
                                          u"module-native-protocol-unix auth-anonymous=1 socket="_s + socket()});
        for (int i = 0; i < 200 && addOutput(u"first"_s).isEmpty(); ++i)
            QTest::qSleep(20);
        addOutput(u"second"_s);
        control({u"set-default-sink"_s, u"first"_s});
    }
    void stop()
    {
        m_listeners.clear();
        m_process.terminate();
        m_process.waitForFinished();
    }

private:
    SoundServer()
    {
        qputenv("PULSE_SERVER", "unix:" + socket().toLocal8Bit());
        qputenv("PULSE_RUNTIME_PATH", m_folder.path().toLocal8Bit());
        qputenv("PULSE_COOKIE", m_folder.filePath(u"cookie"_s).toLocal8Bit());
        m_process.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); }); // when a test crashes
        m_process.setStandardErrorFile(QProcess::nullDevice());
        start();
    }
    ~SoundServer() { stop(); }

    QString socket() const { return m_folder.filePath(u"native"_s); }
    qsizetype listenersConnected()
    {
        return control({u"list"_s, u"short"_s, u"source-outputs"_s}).count("protocol-native");
    }

    QTemporaryDir m_folder{QDir::tempPath() + u"/kest-sound-XXXXXX"_s}; // no spaces: it is an address
    QProcess m_process;
    std::vector<std::unique_ptr<Listener>> m_listeners;
};

inline QAudioBuffer tone(int milliseconds, int rate = 48000, int channels = 2, float loudness = 0.5f)
{
    QAudioFormat format;
    format.setSampleRate(rate);
    format.setChannelCount(channels);
    format.setSampleFormat(QAudioFormat::Float);
    QAudioBuffer buffer(int(qint64(rate) * milliseconds / 1000), format);
    for (qsizetype i = 0; i < buffer.sampleCount(); ++i)
        buffer.data<float>()[i] = loudness * float(std::sin(double(i / channels) * 2 * M_PI * 500 / rate));
    return buffer;
}
