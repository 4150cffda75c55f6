#include "selftest/ObservedState.h"

#include <gtest/gtest.h>

#include <QJsonDocument>

TEST(Expectations, HoldWithinTheirTolerances)
{
    const struct
    {
        const char *observed, *expected;
        bool matches;
    } cases[] = {
        {"{}", "{}", true},
        {R"({"singers": 4})", R"({"singers": 4.0})", true},
        {R"({"singers": 4})", R"({"singers": "4"})", false},
        {R"({"singers": 4})", R"({"validScenario": true})", false},
        {R"({"singers": 4})", R"({"validScenario": null})", false},
        {R"({"positionMs": 3250})", R"({"positionMs": 3000})", true},
        {R"({"positionMs": 3250.5})", R"({"positionMs": 3000})", false},
        {R"({"durationSeconds": 12.55})", R"({"durationSeconds": 12.5})", true},
        {R"({"durationSeconds": 12.56})", R"({"durationSeconds": 12.5})", false},
        {R"({"searchResults": 3})", R"({"minSearchResults": 3})", true},
        {R"({"searchResults": 2})", R"({"minSearchResults": 3})", false},
        {R"({"capturedKeySequences": ["A", "F1"]})", R"({"capturedSequencesInclude": ["F1"]})", true},
        {R"({})", R"({"capturedSequencesInclude": ["F1"]})", false},
        {R"({})", R"({"capturedSequencesInclude": []})", true},
    };
    for (const auto &c : cases) {
        const auto read = [](const char *json) { return QJsonDocument::fromJson(json).object(); };
        EXPECT_EQ(kest::qtquick::matchesExpected(read(c.observed), read(c.expected)), c.matches)
            << c.observed << " as " << c.expected;
    }
}
