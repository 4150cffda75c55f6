#include "kest_index.h"
