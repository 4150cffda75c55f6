#pragma once
// Starts the program's settings again and again, with the same files below.
#include "TestFiles.h"
#include "base/KestMediaWorkQueue.h"
#include "operator/KestQtQuickOperatorState.h"
#include "platform/DataLocations.h"
#include "settings/SettingsTable.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>
#include <QSettings>
#include <QTest>

#include <gtest/gtest.h>

#include <memory>
#include <string>

// QVariant has no operator<< of its own.
inline void PrintTo(const QVariant &value, std::ostream *out)
{
    *out << QJsonDocument(QJsonObject{{"value", QJsonValue::fromVariant(value)}})
                .toJson(QJsonDocument::Compact)
                .toStdString();
}

namespace kest::test {

struct SettingsTest : testing::Test
{
    std::unique_ptr<qtquick::KestQtQuickOperatorState> state;
    const QString document = qtquick::portableSettingsFilePath();

    void start() { state = std::make_unique<qtquick::KestQtQuickOperatorState>(); }
    void stop() { state.reset(); }
    void restart()
    {
        stop();
        start();
    }
    /// Waits for the background, not for timers.
    void finishWriting()
    {
        // A write may still wait for its turn behind the jobs of the start.
        EXPECT_TRUE(QTest::qWaitFor([this] { return state->mediaWorkInFlight == 0; }, 20000));
    }
    QVariant read(const char *property) const { return state->property(property); }
    void set(const char *property, const QVariant &value)
    {
        EXPECT_TRUE(state->setProperty(property, value)) << property;
    }

    QJsonObject portable() const { return jsonOf(document); }
    QVariant portable(const char *place) const
    {
        return qtquick::findInDocument(portable(), place).value().toVariant();
    }
    /// An edit by hand, which no write of the program crosses.
    void writePortable(const QByteArray &json)
    {
        if (state)
            finishWriting();
        write(document, json);
    }
};

} // namespace kest::test
