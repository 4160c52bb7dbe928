/*
 * Plays a finger on the blocks of the endless land and checks what the rules hear, where the
 * legions stand and which markers show. Two Lua functions are replaced: the ground under the
 * finger becomes the global finger, and the x at which an army is placed goes into armies. A test
 * points the finger and passes touches to a block through drag and drop; a drop without a drag is
 * a tap. The events, the army's place and the markers then give the result. Reading events also
 * uses them up, so later checks see just what came since.
 */
#include "client/core/lua_event_key.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "tests/world/overlay_fixture.h"

namespace client {
namespace {

using engine::Color;

// Blocks 1 and 2 are the player's own, 3 is the opponent's. On 1 stands the legion 100.
class EndlessLandTest : public OverlayTest {
 protected:
  using Told = std::vector<Args>;

  EndlessLandTest() {
    LuaManager::Instance()->LoadString(R"(
      finger = Client.engine.Vec3(0, 0, 0)
      Client.Replace(Client.GameUtility, "ConvertScreenToTerrianPos", function() return finger end)
      armies = {}
      Client.Replace(Client.BigWorldManager, "SetEndlessArmyPos",
                     function(_, uid, place) armies[uid] = place.x end)
    )");
    for (int uid : {1, 2, 3}) {
      // The rules know a block by its second number, ten times the uid and equal to its x here.
      // This is why events carry 10 and 20 while the land is called with 1 and 2.
      blocks.push_back(land->SpawnEndlessBlock(uid, uid * 10, {uid * 10.0f, 4, 0}, uid < 3));
    }
    land->SetLegionByUid(1, 100);
    engine::Input::press({500, 500});
    load();
    UInput::Instance()->curTouchCount = 1;
  }

  void PointAt(float x) {
    LuaManager::Instance()->LoadString("finger = Client.engine.Vec3(" + std::to_string(x) +
                                       ", 0, 0)");
  }
  // Drags a finger from a block to a place.
  bool drag(int uid, float x) {
    // The touch begins at the block's middle. The result is true if the block keeps the drag and
    // false if it leaves the finger to the map.
    PointAt(uid * 10.0f);
    EXPECT_FALSE(blocks[uid - 1]->OnTouchBegin());
    PointAt(x);
    return blocks[uid - 1]->OnTouchDrag(0.1f);
  }
  // With 0 for onto the finger is lifted over bare ground, and there is no target.
  void drop(int uid, int onto) {
    Ref<LActor> target = onto ? blocks[onto - 1] : none;
    auto kind = onto ? WorldRayTarget::EndlessActor : WorldRayTarget::Terrian;
    blocks[uid - 1]->OnTouchEnd(kind, target, {});
  }
  Told Selected() { return Heard(LuaEventKey::OnSelectEndlessBlockLegion); }
  Told Tapped() { return Heard(LuaEventKey::OnClickEndlessBlock); }
  // Gives -1 for an army that has not been placed yet.
  float army(int uid) const {
    LuaManager::Instance()->LoadString("army = armies[" + std::to_string(uid) + "] or -1");
    return Global<float>("army");
  }

  // Finds the block by its position among the children and not by uid, so an object that is used
  // again answers for its new block.
  Ref<engine::Transform> marker(int uid, int number) const {
    return engine::findObject("REndless")
        ->transform()
        ->child(uid - 1)
        ->find("endlessblock/gfx_common_gz_0" + std::to_string(number));
  }
  // Which of its three markers a block shows: 1 selection, 2 taken, 3 add.
  std::string Shown(int uid) const {
    std::string shown;
    for (int number : {1, 2, 3}) {
      if (marker(uid, number)->object()->activeInHierarchy()) shown += std::to_string(number);
    }
    return shown;
  }
  Color Ruler(int uid) const {
    engine::ShaderValues values;
    marker(uid, 1)->object()->inChildren<engine::MeshRenderer>(true)->getBlock(values);
    return values.get<Color>("_Color");
  }

  Ref<EndlessLandManager> land = EndlessLandManager::Instance();
  std::vector<Ref<LEndlessLandBlock>> blocks;
};

TEST_F(EndlessLandTest, TheMarkersTellTheStateOfEachBlock) {
  auto shown = [&] { return Shown(1) + " " + Shown(2) + " " + Shown(3); };
  // Block 1 has a legion, block 2 is the player's and empty, and block 3 is the opponent's.
  EXPECT_EQ(shown(), "2 3 2");
  land->ChangeBlockSelect(1);
  EXPECT_EQ(shown(), "1 3 2");
  // With no further legion allowed, the empty block stops offering to add one.
  land->SetLegionNumMax(true);
  EXPECT_EQ(shown(), "1 2 2");
  land->SetBlockVisible(false, true);
  EXPECT_EQ(shown(), "1 2 ");
  // The call before hid the opponent's block alone. Hiding and showing with false as second value
  // reaches all three, so block 3 comes back too.
  land->SetBlockVisible(false, false);
  land->SetBlockVisible(true, false);
  EXPECT_EQ(shown(), "1 2 2");
  land->SetBlockVisible(false, false);
  // The selection ends while the blocks are hidden. That must not bring up a marker now, but block
  // 1 has to return as taken and not as selected.
  land->ChangeBlockSelect(0);
  EXPECT_EQ(shown(), "  ");
  land->SetBlockVisible(true, false);
  EXPECT_EQ(shown(), "2 2 2");
}

TEST_F(EndlessLandTest, ATapSelectsABlockWithALegion) {
  EXPECT_TRUE(drag(1, 10.05f));  // the finger holds almost still
  EXPECT_EQ(Selected(), Told());
  drop(1, 1);
  // The second value is true for the empty block and false for the one with a legion.
  EXPECT_EQ(Tapped(), Told({{10, false}}));
  EXPECT_EQ(Selected(), Told({{true, 10}}));
  EXPECT_EQ(Ruler(1), REndlessLandBlock::greenRulerColor);
  drop(2, 2);
  EXPECT_EQ(Tapped(), Told({{20, true}}));
  // Ending a selection tells false without naming a block.
  EXPECT_EQ(Selected(), Told({{false}}));
  EXPECT_EQ(Shown(1), "2");
  drop(3, 3);
  EXPECT_EQ(Tapped(), Told());
}

TEST_F(EndlessLandTest, ASwipeThatBeginsOnAnEmptyBlockIsNoTap) {
  engine::Input::move(engine::Input::touches().front().fingerId, {700, 500});
  load();
  EXPECT_FALSE(drag(2, 21));  // the map moves with the finger
  drop(2, 2);
  EXPECT_EQ(Tapped(), Told());
}

TEST_F(EndlessLandTest, ALegionIsDraggedOntoAnotherBlock) {
  EXPECT_TRUE(drag(1, 14));
  EXPECT_EQ(Selected(), Told({{true, 10}}));
  EXPECT_EQ(army(100), 14);
  EXPECT_EQ(marker(1, 1)->position().x, 14);
  EXPECT_EQ(Shown(1), "13");
  EXPECT_EQ(Ruler(1), REndlessLandBlock::redRulerColor);
  // At 14 the legion was over no other block and its ruler red; 17.5 is 2.5 from the middle of
  // block 2 and counts as on it.
  EXPECT_TRUE(drag(1, 17.5f));  // the edge of block 2
  EXPECT_EQ(Ruler(1), REndlessLandBlock::greenRulerColor);
  // Block 2 gets its legion during the drag, so the drop has to exchange the two instead of moving
  // one.
  land->SetLegionByUid(2, 200);

  drop(1, 2);
  EXPECT_EQ(Heard(LuaEventKey::OnChangeEndlessBlockLegion), Told({{10, 20}}));
  EXPECT_EQ(blocks[0]->LegionId(), 200);
  EXPECT_EQ(blocks[1]->LegionId(), 100);
  EXPECT_EQ(army(100), 20);
  EXPECT_EQ(army(200), 10);
  EXPECT_EQ(Selected(), Told({{true, 20}}));
}

TEST_F(EndlessLandTest, TheRulesMayExchangeTheLegionsAsTheyHearOfIt) {
  land->SetLegionByUid(2, 200);
  // The rules have already exchanged the legions when the event returns. Exchanging once more from
  // the values found then would undo it.
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args&) {
    if (id != LuaEventKey::OnChangeEndlessBlockLegion) return;
    land->SetLegionByUid(1, 200);
    land->SetLegionByUid(2, 100);
  };
  drag(1, 17.5f);
  drop(1, 2);
  EXPECT_EQ(blocks[0]->LegionId(), 200);
  EXPECT_EQ(blocks[1]->LegionId(), 100);
}

TEST_F(EndlessLandTest, ALegionReturnsFromWhereItCantStand) {
  for (int onto : {0, 3}) {
    drag(1, 25);
    EXPECT_EQ(army(100), 25);
    drop(1, onto);
    EXPECT_EQ(army(100), 10);
    EXPECT_EQ(marker(1, 1)->position().x, 10);
    EXPECT_EQ(Ruler(1), REndlessLandBlock::greenRulerColor);
  }
  EXPECT_FALSE(drag(2, 25));  // no legion stands on this block
  EXPECT_FALSE(drag(3, 25));
  // With two fingers down the legion is not carried, though block 1 has one.
  UInput::Instance()->curTouchCount = 2;
  EXPECT_FALSE(drag(1, 25));
}

TEST_F(EndlessLandTest, ALegionStaysPutWhileTheFingerIsBesideTheGround) {
  drag(1, 25);
  // The zero point stands for a finger that meets no ground. Taken as a place it would pull the
  // legion to x 0, but the block must keep both the drag and the last place.
  PointAt(0);
  EXPECT_TRUE(blocks[0]->OnTouchDrag(0.1f));
  EXPECT_EQ(army(100), 25);
}

TEST_F(EndlessLandTest, ASelectedBlockShowsItAgain) {
  drag(1, 25);
  drop(1, 0);
  land->SetLegionByUid(1, 100);  // the server confirms the legion's place
  EXPECT_EQ(Shown(1), "2");
  drop(1, 1);
  EXPECT_EQ(Shown(1), "1");
  drop(1, 0);
  land->SetLegionByUid(1, 100);
  drag(1, 25);
  EXPECT_EQ(Shown(1), "13");

  land->SpawnEndlessBlock(4, 40, {40, 0, 0}, true);
  land->SetLegionByUid(4, 400);
  // Block 4 is selected and left again before it has markers. Its ruler must still get its colour
  // when it is selected after loading.
  for (int uid : {4, 0}) land->ChangeBlockSelect(uid);
  load();  // the block's markers are loaded only now
  land->ChangeBlockSelect(4);
  EXPECT_EQ(Ruler(4), REndlessLandBlock::greenRulerColor);
}

TEST_F(EndlessLandTest, TheRulesMayReplaceABlockThatIsTapped) {
  LuaManager::Instance()->FunHandleSpecialEvent = [&](int id, const Args&) {
    if (id != LuaEventKey::OnClickEndlessBlock) return;
    // The block is deleted inside its own OnTouchEnd, and its object at once serves block 5. The
    // rest of the tap must not select the newcomer.
    land->DeleteEndlessBlock(1);
    land->SpawnEndlessBlock(5, 50, {50, 0, 0}, true);
  };
  drop(1, 1);
  land->SetLegionByUid(5, 100);
  EXPECT_EQ(Shown(1), "2");
}

TEST_F(EndlessLandTest, BlocksComeAgain) {
  Ref<engine::SceneObject> object = marker(1, 1)->parent()->parent()->object();
  Ref<LActor> found;
  EXPECT_TRUE(land->OnCast(object, found));
  EXPECT_EQ(found, blocks[0]);
  land->ChangeBlockSelect(1);
  // No block 4 exists, so deleting it must do no harm.
  for (int uid : {1, 2, 3, 4}) land->DeleteEndlessBlock(uid);
  EXPECT_FALSE(land->OnCast(object, found));
  EXPECT_FALSE(land->CheckInEndless());
  Selected();

  Ref<LEndlessLandBlock> block = land->SpawnEndlessBlock(1, 50, {}, true);
  // The block comes back under the same uid without legion 100, which stood there before.
  EXPECT_EQ(block->LegionId(), 0);
  land->ChangeBlockSelect(1);
  EXPECT_EQ(Selected(), Told({{true, 50}}));
  // The reset drops the selection as well, so ending it afterwards has nothing to tell.
  land->ResetAllBlocks();
  land->ChangeBlockSelect(0);
  EXPECT_EQ(Selected(), Told());
}

}  // namespace
}  // namespace client
