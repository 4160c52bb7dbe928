#include "client/assets/patch/patch_element.h"

#include <zlib.h>

#include <fstream>

#include "client/core/ufile.h"

namespace client::Vorn::Res::Patch {

namespace {

// The checksum of a bundle, without which the engine can't open it. The file is read part by part,
// since a phone has no room for a large one.
uint32_t BundleSum(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  file.ignore(ResDefine::AssetOffsetCrypt);
  Bytes part(1 << 16);
  uLong sum = 0;
  while (file.read(reinterpret_cast<char*>(part.data()), part.size()), file.gcount() > 0) {
    sum = crc32_z(sum, part.data(), file.gcount());
  }
  return static_cast<uint32_t>(sum);
}

}  // namespace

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
  const std::string found = UFile::FileMD5(file);  // the file's MD5; empty if it can't be read
  return !found.empty() && found == md5 && (crc == 0 || BundleSum(file) == crc);
}

}  // namespace client::Vorn::Res::Patch
