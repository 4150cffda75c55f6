#include "AppTest.h"

KEST_APP_TEST_MAIN
