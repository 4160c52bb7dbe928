#include "client/assets/patch/patch_element.h"

#include <zlib.h>

#include "client/core/crypt.h"
#include "client/core/ufile.h"

namespace client::Vorn::Res::Patch {

PatchElement::PatchElement(const std::string& name, const std::string& md5, int64_t sizeBytes,
                           int32_t version, const std::vector<std::string>& dependents,
                           const std::string& variant, uint32_t crc, bool dlc,
                           const std::vector<std::string>& labels)
    : path(name),
      addr(UFile::AssetName2AddressPath(name + "." + variant)),
      md5(md5),
      size(sizeBytes),
      ver(version),
      vn(variant),
      crc(crc),
      dep(dependents),
      isDlc(dlc),
      dlc(labels) {
  LUA_CONSTRUCTOR(PatchElement, name, md5, sizeBytes, version, dependents, variant, crc, dlc,
                  labels);
}

void PatchElement::PasteValue(const Ref<PatchElement>& newElement) {
  LUA_METHOD(PasteValue, newElement);
  path = newElement->path;
  md5 = newElement->md5;
  size = newElement->size;
  ver = newElement->ver;
  vn = newElement->vn;
  crc = newElement->crc;
  dep = newElement->dep;
  isDlc = newElement->isDlc;
  dlc = newElement->dlc;
}

bool PatchElement::Fits(const std::string& file, ResDefine::ECheckLevel level) const {
  LUA_METHOD(Fits, file, level);
  if (level == ResDefine::CheckSize) return UFile::Exist(file) && UFile::GetFileSize(file) == size;
  const std::optional<Bytes> content = UFile::ReadFile(file, FileShare::Read);
  if (!content || Crypt::BytesMD5(*content) != md5) return false;
  if (crc == 0) return true;
  // Without it the bundle can't be opened.
  const size_t header = std::min<size_t>(ResDefine::AssetOffsetCrypt, content->size());
  return crc32_z(0, content->data() + header, content->size() - header) == crc;
}

}  // namespace client::Vorn::Res::Patch
