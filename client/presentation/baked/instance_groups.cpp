/*
 * Passes changes of copies on to the group of their tag and draws each group with one call. Shader
 * values are gathered only by a conversion, whereas matrices are looked up at each draw.
 */
#include "client/presentation/baked/instance_groups.h"

#include "engine/pipeline/frame_draws.h"

namespace client {

void InstanceGroups::Register(const Group& group, int key, const Ref<engine::Transform>& transform,
                              const Ref<engine::PropertyBlock>& block, bool isNeedConvert) {
  group->Add(key, block, transform);
  // Whoever adds many copies can pass false and call ConvertAll once at the end.
  if (isNeedConvert) group->ConvertAllToMPB();
}

void InstanceGroups::Unregister(const std::string& tag, int key, bool isNeedConvert) {
  Group* found = byTag.find(tag);
  if (!found) return;
  // A reference of its own keeps the group alive for the conversion below, since the erase drops
  // the map's and leaves `found` dangling.
  Group group = *found;
  group->Remove(key);
  if (group->Keys.empty()) byTag.erase(tag);
  if (isNeedConvert) group->ConvertAllToMPB();
}

void InstanceGroups::SetDirty(const std::string& tag, int key) {
  if (Group* group = byTag.find(tag)) (*group)->ConvertToMPB(key);
}

void InstanceGroups::ConvertAll(const std::string& tag) {
  if (Group* group = byTag.find(tag)) (*group)->ConvertAllToMPB();
}

void InstanceGroups::Draw() const {
  for (const auto& [tag, group] : byTag) {
    engine::drawInstanced(group->RenderMesh, group->ConvertAllMatrix(), group->RenderMat, 0,
                          group->ConvertMPB);
  }
}

}  // namespace client
