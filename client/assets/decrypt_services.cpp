/*
 * Tells the loaders to open bundles by offset: `DecryptType` selects that method and
 * `GetDecryptOffset` gives the same constant for each bundle.
 */
#include "client/assets/decrypt_services.h"

namespace client {

AssetsDecrypter::AssetsDecrypter() { LUA_CONSTRUCTOR(AssetsDecrypter); }

ResDefine::EDecryptMethod AssetsDecrypter::DecryptType() const {
  LUA_GET(DecryptType);
  return ResDefine::GetDecryptOffset;
}

uint64_t AssetsDecrypter::GetDecryptOffset(const Ref<Vorn::Res::DiskAssetInfo>& bundleInfo) {
  LUA_METHOD(GetDecryptOffset, bundleInfo);
  return ResDefine::AssetOffsetCrypt;
}

// Gives nothing, as the selected method needs no bytes.
std::optional<Bytes> AssetsDecrypter::GetDecryptBinary(
    const Ref<Vorn::Res::DiskAssetInfo>& bundleInfo) {
  LUA_METHOD(GetDecryptBinary, bundleInfo);
  return std::nullopt;
}

}  // namespace client
