#include "kest_core.h"
