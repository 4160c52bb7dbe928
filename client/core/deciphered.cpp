/*
 * Decrypts with AES and turns the `std::invalid_argument` of a wrong key length, data length or
 * padding into a `BadSetting` that names the setting.
 */
#include "client/core/deciphered.h"

#include "client/core/crypt.h"
#include "client/core/game_define.h"
#include "client/core/settings.h"

namespace client {

engine::Bytes Deciphered(const engine::Bytes& content) {
  const engine::Bytes key = GameDefine::luaKey();
  try {
    return Crypt::AESDecrypt(content, key);
  } catch (const std::invalid_argument& failure) {
    throw BadSetting("The setting \"luaKey\" doesn't open it. " + std::string(failure.what()));
  }
}

}  // namespace client
