/*
 * Gathers the shader values of a group's copies into one block with a list of floats for each
 * property, in the order of `Keys`. Read takes the values of one copy, ReadAll those of all and
 * notes their keys, and Write hands the lists to the block. One conversion starts from scratch,
 * the other rereads a single copy where it can.
 */
#include "client/presentation/baked/soldier_draw_data.h"

#include <algorithm>
#include <array>

namespace client {
namespace {

struct Property {
  engine::ShaderName name;
  std::vector<float> SoldierDrawData::*values;
};
// ReadAll, Read and Write loop over this table, so a row here is what gets a list resized, filled
// and sent to the shader.
const std::array<Property, 6> properties{{{"_OffsetSeconds", &SoldierDrawData::timeOffset},
                                          {"_Speed", &SoldierDrawData::animSpeed},
                                          {"_FrameCount", &SoldierDrawData::frameCount},
                                          {"_AlphaScale", &SoldierDrawData::animAlpha},
                                          {"_StartFrame", &SoldierDrawData::beginTime},
                                          {"_EndFrame", &SoldierDrawData::endTime}}};

}  // namespace

LUA_EXPOSE(SoldierShadowData);

Ref<engine::PropertyBlock> SoldierDrawData::ConvertAllToMPB() {
  LUA_METHOD(ConvertAllToMPB);
  ReadAll();
  ConvertAllMatrix();
  if (!ConvertMPB) ConvertMPB = New<engine::PropertyBlock>();
  ConvertMPB->clear();
  // An empty group ends with a cleared block, not with empty lists.
  if (!Keys.empty()) Write();
  return ConvertMPB;
}

Ref<engine::PropertyBlock> SoldierDrawData::ConvertToMPB(int key) {
  LUA_METHOD(ConvertToMPB, key);
  // Equal keys mean that each index still belongs to the same copy. After 3, 9 has become 3, 5, 9,
  // index 1 would still hold the values of 9, so all are read again.
  if (readKeys_ != Keys) {  // whether copies came or went without being converted
    ReadAll();
  } else if (auto found = std::ranges::lower_bound(Keys, key);
             found != Keys.end() && *found == key) {
    Read(found - Keys.begin());
  }
  if (!ConvertMPB) ConvertMPB = New<engine::PropertyBlock>();
  Write();
  return ConvertMPB;
}

void SoldierDrawData::ReadAll() {
  LUA_METHOD(ReadAll);
  readKeys_ = Keys;
  for (const Property& one : properties) (this->*one.values).resize(Keys.size());
  for (size_t place = 0; place < Keys.size(); ++place) Read(place);
}

void SoldierDrawData::Read(size_t place) {
  LUA_METHOD(Read, place);
  const Ref<engine::PropertyBlock>& block = RenderMPBlock.at(place);
  for (const Property& one : properties) {
    (this->*one.values).at(place) = block ? block->get<float>(one.name) : 0;
  }
}

void SoldierDrawData::Write() {
  LUA_METHOD(Write);
  for (const Property& one : properties) ConvertMPB->set(one.name, this->*one.values);
}

// The list is reused, so the next call overwrites what the returned reference shows.
const std::vector<engine::Mat4>& SoldierDrawData::ConvertAllMatrix() {
  TranMatrix.resize(TranDic.size());
  engine::Mat4* matrix = TranMatrix.data();
  for (const Ref<engine::Transform>& place : TranDic) {
    // A copy whose object was destroyed keeps its entry, but is drawn without size.
    *matrix++ = place ? place.evenIfGone()->localToWorld() : engine::Mat4();
  }
  return TranMatrix;
}

}  // namespace client
