#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "client/core/res_define.h"

namespace client::Vorn::Res::Patch {

// One file of a resource version. The field names are the keys of the stored manifest.
class PatchElement : public Object {
 public:
  PatchElement() = default;
  PatchElement(const std::string& name, const std::string& md5, int64_t sizeBytes, int32_t version,
               const std::vector<std::string>& dependents, const std::string& variant, uint32_t crc,
               bool dlc, const std::vector<std::string>& labels);

  // Takes over everything from another element but its address.
  void PasteValue(const Ref<PatchElement>& newElement);
  // Whether a file on disk is the one that the manifest means, by its size or its checksums. Safe
  // on any thread.
  bool Fits(const std::string& file, ResDefine::ECheckLevel level) const;

  std::string path;  // manifest path, by which bundles are looked up
  std::string addr;  // file name in the package and in the download folder
  std::string md5;
  int64_t size = 0;
  int32_t ver = 0;  // resource version in which the file was last published
  std::string vn;   // bundle variant without its "."
  uint32_t crc = 0;
  std::vector<std::string> dep;  // manifest paths of the bundles that this one directly needs
  bool isDlc = false;            // downloadable content, not part of the start-up update
  std::vector<std::string> dlc;  // manifest paths of the other files of its content group
  BOOST_DESCRIBE_CLASS(PatchElement, (Object),
                       (path, addr, md5, size, ver, vn, crc, dep, isDlc, dlc), (), ())
};

}  // namespace client::Vorn::Res::Patch
