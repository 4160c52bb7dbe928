#pragma once
#include <map>

#include "client/core/singleton.h"
#include "client/ui/widgets/atlas/atlas_records.h"

namespace client::DOvezu {

class DynamicAtlas;

// Owns the run-time atlases, one for each size of pages, and lends out their small records.
class DynamicAtlasMgr : public Singleton<DynamicAtlasMgr> {
 public:
  Ref<DynamicAtlas> GetDynamicAtlas(DynamicAtlasGroup group);
  // Called when the world scene was left: drops all atlases but those from which a panel still
  // shows pictures.
  void OnDestroy();

  Ref<SaveTextureData> AllocateSaveTextureData();
  void ReleaseSaveTextureData(const Ref<SaveTextureData>& data);
  Ref<GetTextureData> AllocateGetTextureData();
  void ReleaseGetTextureData(const Ref<GetTextureData>& data);
  Ref<IntegerRectangle> AllocateIntegerRectangle(int x, int y, int width, int height);
  void ReleaseIntegerRectangle(const Ref<IntegerRectangle>& rectangle);
  void ClearAllCache();

  void DebugLog(int size);
  BOOST_DESCRIBE_CLASS(DynamicAtlasMgr, (Singleton<DynamicAtlasMgr>), (), (), ())

 private:
  std::map<DynamicAtlasGroup, Ref<DynamicAtlas>> dynamicAtlasMap_;
  std::vector<Ref<SaveTextureData>> saveTextureDataList_;
  std::vector<Ref<GetTextureData>> getTextureDataList_;
  std::vector<Ref<IntegerRectangle>> integerRectangleList_;
};

}  // namespace client::DOvezu
