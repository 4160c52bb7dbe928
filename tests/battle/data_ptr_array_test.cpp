/*
 * Checks the stores that hand out numbered slots for effect records, and the handles that lead to
 * those records. A handle is spawned by a store, used through dataptr() and given back to the same
 * store. Growing or packing the block can move the records, so a handle has to find its record
 * anew, and whoever registered with it hears its new index.
 */
#include <gtest/gtest.h>

#include "client/battle/soldiers/effects/effect_data_ptr.h"
#include "client/battle/soldiers/effects/hub_data_ptr.h"
#include "tests/engine_fixture.h"

namespace client {
namespace {

using com::VORN::FastGeneric::DataPtr;

using DataPtrArrayTest = EngineTest;

struct Listener : Object {
  void Hear(const Ref<HubDataPtr>& handle) { heard.push_back(handle->index()); }
  std::vector<int> heard;
};

TEST_F(DataPtrArrayTest, TheSlotThatIsFreeForLongestIsTakenNextAndKeepsItsRecord) {
  auto store = New<EffectDataPtrArray>(4);
  std::vector<Ref<DataPtr>> handles;
  for (int i = 0; i < 3; ++i) handles.push_back(store->SpawnDataPtr());
  refCast<EffectDataPtr>(handles[1])->dataptr().speedScale = 7;
  store->RestorDataPtr(handles[1]);
  // A slot that is given back once too often isn't taken from its next owner.
  store->RestorDataPtr(handles[1]);
  // Slots 0 to 2 were taken at first, so 3 has been free for longer than 1. That is why 3 comes
  // first and 1 second, with the 7 still in its record.
  EXPECT_EQ(store->SpawnDataPtr()->index(), 3);
  auto again = refCast<EffectDataPtr>(store->SpawnDataPtr());
  EXPECT_EQ(again->index(), 1);
  EXPECT_EQ(again->dataptr().speedScale, 7);
  // The stale handle frees nothing: the count stays 4, and the next spawn has to grow the store to
  // reach index 4.
  store->RestorDataPtr(handles[1]);
  EXPECT_EQ(store->Count(), 4);
  EXPECT_EQ(store->SpawnDataPtr()->index(), 4);
}

TEST_F(DataPtrArrayTest, ASlotStaysWhileSomebodyRefersToIt) {
  auto store = New<EffectDataPtrArray>(1);
  Ref<DataPtr> handle = store->SpawnDataPtr();
  handle->IncRef();
  // The handle has two references after IncRef, so the first return drops one and the second frees
  // the slot.
  store->RestorDataPtr(handle);
  EXPECT_EQ(store->Count(), 1);
  store->RestorDataPtr(handle);
  EXPECT_EQ(store->Count(), 0);
}

TEST_F(DataPtrArrayTest, HandlesFollowTheirRecordsIntoALargerBlock) {
  auto store = New<HubDataPtrArray>(4);
  auto listener = New<Listener>();
  std::vector<Ref<HubDataPtr>> handles;
  auto spawn = [&] {
    handles.push_back(refCast<HubDataPtr>(store->SpawnDataPtr()));
    handles.back()->dataptr().enemyUid = static_cast<int64_t>(handles.size());
    handles.back()->RegHandle({listener, &Listener::Hear});
  };
  for (int i = 0; i < 5; ++i) spawn();
  EXPECT_EQ(store->GetDataArray().size(), 8u);
  EXPECT_TRUE(listener->heard.empty());

  // With one slot empty, some records move.
  store->RestorDataPtr(handles[1]);
  handles[4]->UnregHandle({listener, &Listener::Hear});
  store->MemReAllocation(16);
  // Packing moves records 2, 3 and 4 to 1, 2 and 3. The last one's listener has left, so 1 and 2
  // are heard.
  EXPECT_EQ(listener->heard, (std::vector<int>{1, 2}));
  handles.erase(handles.begin() + 1);
  std::vector<int64_t> uids;
  for (size_t i = 0; i < handles.size(); ++i) {
    EXPECT_EQ(&handles[i]->dataptr(), &store->GetDataArray()[i]);
    uids.push_back(handles[i]->dataptr().enemyUid);
  }
  EXPECT_EQ(uids, (std::vector<int64_t>{1, 3, 4, 5}));
  EXPECT_EQ(store->SpawnDataPtr()->index(), 4);
}

TEST_F(DataPtrArrayTest, TheLargestStoreRefusesOneMore) {
  auto store = New<EffectDataPtrArray>(EffectDataPtrArray::MostSlots);
  for (int i = 0; i < EffectDataPtrArray::MostSlots; ++i) store->SpawnDataPtr();
  const AffectData* records = store->GetDataArray().data();
  // A full store answers with a null handle and keeps its block where it is.
  EXPECT_FALSE(store->SpawnDataPtr());
  EXPECT_EQ(store->GetDataArray().data(), records);  // asking for the array copies nothing
  EXPECT_THROW(New<EffectDataPtrArray>(EffectDataPtrArray::MostSlots + 1), std::length_error);
  store->Clear();
  EXPECT_EQ(store->SpawnDataPtr()->index(), 0);
}

}  // namespace
}  // namespace client
