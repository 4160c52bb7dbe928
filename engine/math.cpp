#include "engine/math.h"
