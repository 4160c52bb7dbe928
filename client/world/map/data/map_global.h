#pragma once
#include "client/assets/held_asset.h"

namespace client {

// Tells for each tile of the world whether anything may be built there: a bit each, the lowest of
// the first byte for tile 0.
class MapGlobal : public Object {
 public:
  static constexpr const char* FileName = "MapGlobal";

  void Load();
  // Reads the bits from a file below the application's data folder, which is written when
  // it is missing.
  void Load(const std::string& path);
  void LoadMapGlobalConfig(const std::string& path);
  void Release();  // lets go of the asset, but the bits stay

  int BuffLength() const;  // bytes for a whole world
  Bytes BlockBytes() const;
  // Outside the world all is blocked; where the file says nothing, all is free.
  bool IsBlock(int logicTileId) const;
  void SetBlock(int tileId, bool isBlock);
  void ClearAllBlock();
  BOOST_DESCRIBE_CLASS(MapGlobal, (Object), (FileName), (), ())

 private:
  HeldAsset asset_;
  Bytes blocks_;
};

}  // namespace client
