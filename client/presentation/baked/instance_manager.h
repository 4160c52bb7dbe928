#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/presentation/baked/soldier_draw_data.h"
#include "engine/pipeline/frame_draws.h"

namespace client {

// Draws many copies of a baked model, or of its shadow, at once: a group for each tag.
// Whoever registers a copy keeps its shader values and tells when they change; its
// place is looked up in every frame.
template <class T>
class InstanceManager : public ModuleManager<T> {
 public:
  // Removes a copy. The last one takes its group along.
  void Unregister(const std::string& tag, int key, bool isNeedConvert) {
    LUA_METHOD(Unregister, tag, key, isNeedConvert);
    const Ref<SoldierDrawData>* found = drawDatas_.find(tag);
    if (!found) return;
    Ref<SoldierDrawData> group = *found;
    group->Remove(key);
    if (group->Keys.empty()) drawDatas_.erase(tag);
    if (isNeedConvert) group->ConvertAllToMPB();
  }
  void SetInstanceDirty(const std::string& tag, int key) {
    LUA_METHOD(SetInstanceDirty, tag, key);
    if (const auto* group = drawDatas_.find(tag)) (*group)->ConvertToMPB(key);
  }
  // Converts the values of a group after many copies came or went without that.
  void ForceConvertAllToMPB(const std::string& tag) {
    LUA_METHOD(ForceConvertAllToMPB, tag);
    if (const auto* group = drawDatas_.find(tag)) (*group)->ConvertAllToMPB();
  }

  void Tick(float deltaTime) override {
    LUA_METHOD(Tick, deltaTime);
    for (const auto& [tag, group] : drawDatas_) {
      engine::drawInstanced(group->RenderMesh, group->ConvertAllMatrix(), group->RenderMat, 0,
                            group->ConvertMPB);
    }
  }
  void Destroy() override {
    LUA_METHOD(Destroy);
    drawDatas_.clear();
    ModuleManager<T>::Destroy();
  }
  BOOST_DESCRIBE_CLASS(InstanceManager, (ModuleManager<T>), (), (), ())

 protected:
  // Adds a copy and answers its key. The first copy makes its group. One that is there
  // already stays as it is.
  template <class MakeGroup>
  int Join(const std::string& tag, const Ref<engine::Transform>& transform,
           const Ref<engine::PropertyBlock>& block, bool isNeedConvert, MakeGroup makeGroup) {
    int key = transform->id();  // throws without a place, before there is a group
    Ref<SoldierDrawData>& group = drawDatas_[tag];
    if (!group) group = makeGroup();
    group->Add(key, block, transform);
    if (isNeedConvert) group->ConvertAllToMPB();
    return key;
  }

 private:
  OrderedMap<std::string, Ref<SoldierDrawData>> drawDatas_;
};

}  // namespace client
