#include "AppTest.h"
#include "SoundServer.h"

namespace {

/// Qt never finds a sound server that starts after its first look, and the tests without sound look as well.
struct SoundServerFirst : testing::Environment
{
    void SetUp() override
    {
        const testing::UnitTest &all = *testing::UnitTest::GetInstance();
        for (int i = 0; i < all.total_test_suite_count(); ++i) {
            const testing::TestSuite &suite = *all.GetTestSuite(i);
            if (suite.should_run() && std::string_view(suite.name()) == "HeardMusic")
                SoundServer::instance();
        }
    }
};

const auto *const first = testing::AddGlobalTestEnvironment(new SoundServerFirst);

} // namespace

KEST_APP_TEST_MAIN
