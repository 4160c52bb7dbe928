/*
 * Keeps a bit for each tile in a buffer of bytes, filled either from an asset or from a file in
 * the data folder. Load without a path takes the asset's bytes as they are, while the one with a
 * path first brings the buffer to the size of the world. IsBlock and SetBlock share the same
 * layout of bits. MapConfigManager must know the world's size before a file is loaded, as the
 * length of the buffer follows from it.
 */
#include "client/world/map/data/map_global.h"

#include "client/core/logger.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/device/device.h"

namespace client {

void MapGlobal::Load() {
  LUA_METHOD(Load);
  auto file = asset_.LoadNow<engine::TextAsset>(std::string("Asset/") + FileName);
  // When the asset can't be loaded, the bits from before stay.
  if (file) blocks_ = file->bytes();
}

void MapGlobal::Load(const std::string& path) {
  LUA_METHOD_N(2, Load, path);
  LoadMapGlobalConfig(path);
}

void MapGlobal::LoadMapGlobalConfig(const std::string& path) {
  LUA_METHOD(LoadMapGlobalConfig, path);
  std::string file = engine::device().dataFolder + path;
  std::optional<Bytes> stored = engine::readFile(file);
  // Also gives the buffer its length, which both branches below build on.
  ClearAllBlock();
  if (stored) {
    // Tiles behind the end of a short file count as blocked, as their bits are all set; a file
    // that is too long is cut.
    stored->resize(blocks_.size(), 0xff);
    blocks_ = std::move(*stored);
  } else {
    engine::writeFile(file, engine::toText(blocks_));
  }
}

void MapGlobal::Release() {
  LUA_METHOD(Release);
  asset_.Release();
}

int MapGlobal::BuffLength() const {
  LUA_GET(BuffLength);
  engine::Vec2 size = MapConfigManager::Instance()->WorldSize;
  // Eight tiles share a byte: 100 by 100 tiles need 1250 bytes.
  return engine::toInt(std::floor(size.x * size.y * 0.125f));
}

Bytes MapGlobal::BlockBytes() const { LUA_GET(BlockBytes, blocks_); }

bool MapGlobal::IsBlock(int logicTileId) const {
  LUA_METHOD(IsBlock, logicTileId);
  if (logicTileId < 0 || logicTileId > MapConfigManager::Instance()->MaxTileId()) return true;
  if (blocks_.empty()) return false;
  size_t place = static_cast<size_t>(logicTileId) / 8;
  // The remainder is taken first, then the shift, then the mask: tile 13 is bit 5 of byte 1.
  if (place < blocks_.size()) return blocks_[place] >> logicTileId % 8 & 1;
  Logger::LogError("MapGlobal.IsBlock failed logicId:" + std::to_string(logicTileId) +
                   " lies behind the " + std::to_string(blocks_.size()) + " stored bytes");
  return false;
}

void MapGlobal::SetBlock(int tileId, bool isBlock) {
  LUA_METHOD(SetBlock, tileId, isBlock);
  if (tileId < 0) {
    engine::Log::error("SetBlock failed");
    return;
  }
  if (blocks_.empty()) {
    Logger::LogError("MapGlobal.SetBlock failed block buffer is empty");
    return;
  }
  size_t place = static_cast<size_t>(tileId) / 8;
  if (place >= blocks_.size()) {
    Logger::LogError("MapGlobal.SetBlock failed logicId:" + std::to_string(tileId) +
                     " < block.length:" + std::to_string(blocks_.size()));
    return;
  }
  auto bit = static_cast<uint8_t>(1 << tileId % 8);
  blocks_[place] = static_cast<uint8_t>(isBlock ? blocks_[place] | bit : blocks_[place] & ~bit);
}

void MapGlobal::ClearAllBlock() {
  LUA_METHOD(ClearAllBlock);
  // Old bits are overwritten too, and a negative length becomes an empty buffer.
  blocks_.assign(static_cast<size_t>(std::max(BuffLength(), 0)), 0);
}

}  // namespace client
