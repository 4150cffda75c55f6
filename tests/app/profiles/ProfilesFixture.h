#pragma once
// A DJ's desk that can be restarted, with the same files below.
#include "../settings/SettingsFixture.h"
#include "TestFiles.h"

#include "base/EventReader.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "settings/Settings.h"

#include <QTemporaryDir>

namespace kest::test {

struct Desk : SettingsTest
{
    const QTemporaryDir folder;

    Desk()
    {
        start();
        profiles().completeStartupProfileSelection();
    }

    qtquick::DjProfiles &profiles() const { return *state->profiles; }
    qtquick::DjVenues &venues() const { return *state->venues; }
    QString status() const { return read("status").toString(); }
    QJsonObject preferences() const { return state->settings->currentDJProfileSettings(); }
    /// One member of every row of a list property.
    QStringList column(const char *rows, const char *key) const
    {
        QStringList values;
        for (const QVariant &row : read(rows).toList())
            values.append(row.toMap().value(key).toString());
        return values;
    }
};

} // namespace kest::test
