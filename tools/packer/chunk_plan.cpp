/*
 * Decides in which bundle each Lua file of a content folder travels. Every file is read, parsed
 * and enciphered at once, so a syntax error ends the run during planning. The enciphered bytes are
 * then compared with those in the earlier common bundle, which settles whether a chunk can stay
 * there or gets a bundle of its own.
 */
#include "tools/packer/chunk_plan.h"

#include <lua.hpp>
#include <map>
#include <memory>

#include "client/assets/asset_path_helper.h"
#include "client/core/crypt.h"
#include "client/core/game_define.h"
#include "client/core/res_define.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"

namespace packer {
namespace {

using client::UString;
using client::Vorn::Res::FileNameOf;

// The client deciphers every chunk but an empty one.
engine::Bytes encipher(const engine::Bytes& code) {
  return code.empty() ? code : client::Crypt::AESEncrypt(code, client::GameDefine::luaKey());
}

// Players whose rules can't even be read would never hear of the release that mends them.
void mustBeLua(const std::string& file, const engine::Bytes& code) {
  // Only parses the text and never runs it. Mode "t" refuses precompiled chunks, and the "="
  // before the name makes Lua show the path as it stands in its messages.
  std::unique_ptr<lua_State, decltype(&lua_close)> state(luaL_newstate(), &lua_close);
  std::string_view text = engine::asText(code);
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // leaves out a byte order mark
  const std::string name = "=" + file;
  if (luaL_loadbufferx(state.get(), text.data(), text.size(), name.c_str(), "t") != LUA_OK) {
    throw engine::Error(lua_tostring(state.get(), -1));
  }
}

}  // namespace

std::vector<Bundle> planChunks(const std::string& content, const std::string& common,
                               const std::function<bool(const std::string& bundle)>& alone) {
  const std::string folder = content + "/Works/Resources";
  std::map<std::string, engine::Bytes> chunks;  // the enciphered rules, by file
  std::map<std::string, int> sameName;  // the common bundle knows chunks by their bare names
  for (const std::string& file :
       client::UFile::GetAllSubFiles(folder, std::vector<std::string>())) {
    if (!file.ends_with(".lua")) continue;
    const std::string chunk = file.substr(folder.size() + 1);
    const engine::Bytes code = readFile(file);
    mustBeLua(chunk, code);
    chunks[chunk] = encipher(code);
    ++sameName[UString::ToLowerFast(FileNameOf(file))];
  }

  engine::Ref<engine::Bundle> before;
  if (!common.empty()) before = engine::Bundle::open(common, client::ResDefine::AssetOffsetCrypt);
  auto isCommon = [&](const std::string& file, const engine::Bytes& code) {
    // Two files whose names differ only by folder or case would hide each other in the common
    // bundle, so both go alone.
    if (sameName[UString::ToLowerFast(FileNameOf(file))] > 1) return false;
    if (!before) return true;
    auto known = before->load<engine::TextAsset>(file);
    return known && known->bytes() == code;
  };

  std::vector<Bundle> bundles;
  std::vector<File> together;
  for (const auto& [file, code] : chunks) {
    // The lambda holds its own copy, because it is called after this function has returned and
    // chunks is gone.
    File chunk{file, [code = code] { return code; }};
    std::string own = UString::ToLowerFast("luabyte/" + withoutExtension(file));
    if (alone(own) || !isCommon(file, code)) {
      bundles.push_back({.path = own, .read = [chunk] { return packBundle({chunk}); }});
    } else {
      together.push_back(chunk);
    }
  }
  Bundle shared{.path = client::ResDefine::LoadLogicLuaAb};
  if (before) {
    before->unload(true);
    // What landed in together is already in this file with equal bytes, so the file is passed on
    // unaltered and counts as unchanged.
    shared.read = [common] { return readFile(common); };
  } else {
    shared.read = [together] { return packBundle(together); };
  }
  bundles.push_back(shared);
  return bundles;
}

}  // namespace packer
