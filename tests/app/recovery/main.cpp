#include "AppTest.h"

int main(int argc, char **argv)
{
    qputenv("KEST_INDEXER_BIN", KEST_INDEXER);
    return kest::test::runAppTests(argc, argv);
}
