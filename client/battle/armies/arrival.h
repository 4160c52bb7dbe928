#pragma once
#include <cstdint>

namespace client {

// An army or a castle has come. The server may have told of its fights before, and of those against it.
void JoinFights(int64_t uid);

}  // namespace client
