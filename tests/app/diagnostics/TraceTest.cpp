#include "base/SessionTrace.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QJsonDocument>

using namespace kest::qtquick;

namespace {

QList<int> sequenceNumbers(const QString &path)
{
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    EXPECT_LE(file.size(), 262144);
    QList<int> numbers;
    while (!file.atEnd()) {
        const QJsonDocument line = QJsonDocument::fromJson(file.readLine());
        if (line["event"] == "test.line")
            numbers.append(line["sequence"].toInt());
    }
    return numbers;
}

} // namespace

TEST(SessionTrace, FullFileRollsOverAndOnlyAnOverlongLineIsLost)
{
    for (int line = 1; line <= 100; ++line)
        writeSessionTrace("test.line", {{"text", QString(line == 90 ? 4096 : 3900, 'x')}});
    const QList<int> written =
        sequenceNumbers(sessionTracePath() + ".previous.jsonl") + sequenceNumbers(sessionTracePath());
    QList<int> expected(100);
    std::iota(expected.begin(), expected.end(), written.value(0)); // the program may have written before
    expected.removeAt(89);
    EXPECT_EQ(written, expected);
}
