/*
 * Gathers the draw values of many soldiers into lists with one entry per key, and writes them as
 * arrays into one shared property block. The lists stand side by side: the same index in keys_ and
 * in each value list means the same key of RenderMPBlock. ConvertAllToMPB reads everything anew,
 * while ConvertToMPB refreshes a single entry as long as the keys still match. The matrices come
 * from TranDic and are filled apart from these lists.
 */
#include "client/battle/soldiers/actors/soldier_draw_data.h"

#include <algorithm>

namespace client {
namespace {

struct Property {
  engine::ShaderName name;
  std::vector<float> SoldierDrawData::*values;
};
// Reading, clearing and writing loop over this table, so a further property needs a row here, a
// list in SoldierDrawData and a larger array size.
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
  // Without this, a call that finds no keys would return the values of the call before.
  ConvertMPB->clear();
  if (!keys_.empty()) Write();
  return ConvertMPB;
}

Ref<engine::PropertyBlock> SoldierDrawData::ConvertToMPB(int key) {
  LUA_METHOD(ConvertToMPB, key);
  if (!IsCurrent()) {
    ReadAll();
  } else if (const Ref<engine::PropertyBlock>* block = RenderMPBlock.find(key)) {
    // IsCurrent has just matched keys_ with RenderMPBlock, so the key is found and its index fits
    // each value list.
    size_t place = std::ranges::find(keys_, key) - keys_.begin();
    for (const Property& one : properties) {
      (this->*one.values)[place] = *block ? (*block)->get<float>(one.name) : 0;
    }
  }
  if (!ConvertMPB) ConvertMPB = New<engine::PropertyBlock>();
  Write();
  return ConvertMPB;
}

// Whether the lists hold the copies that are there, and in their order: copies may come and go without
// being converted.
bool SoldierDrawData::IsCurrent() const {
  LUA_METHOD(IsCurrent);
  // Equal sizes keep keys_[i++] within range below. With keys_ {3, 5} and blocks {3, 7} the sizes
  // agree, and the second step returns false.
  if (keys_.size() != RenderMPBlock.size()) return false;
  size_t i = 0;
  for (const auto& [key, block] : RenderMPBlock) {
    if (keys_[i++] != key) return false;
  }
  return true;
}

void SoldierDrawData::ReadAll() {
  LUA_METHOD(ReadAll);
  keys_.clear();
  for (const Property& one : properties) (this->*one.values).clear();
  for (const auto& [key, block] : RenderMPBlock) {
    keys_.push_back(key);
    for (const Property& one : properties) {
      (this->*one.values).push_back(block ? block->get<float>(one.name) : 0);
    }
  }
}

void SoldierDrawData::Write() {
  LUA_METHOD(Write);
  for (const Property& one : properties) ConvertMPB->set(one.name, this->*one.values);
}

const std::vector<engine::Mat4>& SoldierDrawData::ConvertAllMatrix() {
  TranMatrix.clear();
  TranMatrix.reserve(TranDic.size());
  for (const auto& [key, place] : TranDic) {
    // A destroyed one keeps its turn, without size.
    TranMatrix.push_back(place ? place->localToWorld() : engine::Mat4());
  }
  return TranMatrix;
}

}  // namespace client
