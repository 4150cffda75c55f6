#include "kest_velt.h"
