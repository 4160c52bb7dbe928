#pragma once
#include "client/core/object.h"
#include "engine/base/bytes.h"

namespace client {

// Deciphers content that the packer has enciphered with the setting "luaKey". Throws BadSetting
// when the key doesn't fit.
engine::Bytes Deciphered(const engine::Bytes& content);

}  // namespace client
