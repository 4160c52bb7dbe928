#include "client/assets/patch/patch_element.h"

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

}  // namespace client::Vorn::Res::Patch
