/*
 * Builds bundle files in memory, reading each source only while packing, and gives the packer file
 * reading that throws on failure and a way to trim extensions.
 */
#include "tools/packer/bundle.h"

#include "client/core/res_define.h"
#include "engine/base/error.h"
#include "engine/base/file.h"

namespace packer {

engine::Bytes packBundle(const std::vector<File>& files) {
  std::vector<engine::Bundle::Source> sources;
  for (const File& file : files) sources.push_back({file.path, file.read()});
  engine::Bytes bytes = engine::Bundle::pack(sources);
  bytes.insert(bytes.begin(), client::ResDefine::AssetOffsetCrypt, 0);
  return bytes;
}

engine::Bytes readFile(const std::string& path) {
  std::optional<engine::Bytes> content = engine::readFile(path);
  if (!content) throw engine::Error("Can't read " + path);
  return std::move(*content);
}

std::string withoutExtension(const std::string& path) {
  size_t dot = path.rfind('.');
  // A dot before the last slash belongs to a folder: a.b/c stays whole, while a/b.c.lua gives
  // a/b.c.
  bool inName = dot != path.npos && path.find('/', dot) == path.npos;
  return inName ? path.substr(0, dot) : path;
}

}  // namespace packer
