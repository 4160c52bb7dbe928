#pragma once
#include <optional>

#include "client/assets/disk_asset_info.h"
#include "client/core/res_define.h"

namespace client {
namespace Vorn::Res {

// Tells the loaders how a bundle file is protected: as a whole, or by a header of some length.
class IDecryptServices {
 public:
  virtual ~IDecryptServices() = default;
  virtual ResDefine::EDecryptMethod DecryptType() const = 0;
  virtual uint64_t GetDecryptOffset(const Ref<DiskAssetInfo>& bundleInfo) = 0;
  virtual std::optional<Bytes> GetDecryptBinary(const Ref<DiskAssetInfo>& bundleInfo) = 0;
};

}  // namespace Vorn::Res

// The client's bundles are opened from their files, behind a header of fixed length.
class AssetsDecrypter : public Object, public Vorn::Res::IDecryptServices {
 public:
  AssetsDecrypter();
  ResDefine::EDecryptMethod DecryptType() const override;
  uint64_t GetDecryptOffset(const Ref<Vorn::Res::DiskAssetInfo>& bundleInfo) override;
  std::optional<Bytes> GetDecryptBinary(const Ref<Vorn::Res::DiskAssetInfo>& bundleInfo) override;
  BOOST_DESCRIBE_CLASS(AssetsDecrypter, (Object, Vorn::Res::IDecryptServices), (), (), ())
};

}  // namespace client
