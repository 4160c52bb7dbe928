// These headers are precompiled for every source file of the engine layer. Sources still include
// what they use.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/callback.h"
#include "engine/base/object.h"
#include "engine/math/math.h"
