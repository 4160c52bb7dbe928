#pragma once
#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <unordered_set>
#include <vector>

#include "client/assets/asset_reference.h"
#include "client/core/event_manager.h"
#include "client/core/singleton.h"
#include "client/world/territory/area_line_tools.h"
#include "engine/graphics/renderer.h"

namespace client {

// The alliances' territories on the world map. The rules hand over blocks, squares of cells that belong
// to an alliance. Workers find out who holds which cell and which borders are in view; `Update` gives them
// what has changed. They hold the lock for a whole run, so that a look-up sees the land before the run or
// after it. A key is a cell's place: GameUtility::TerritoryPosToKey.
class TerritoryManager : public Singleton<TerritoryManager> {
 public:
  // A block, and what a cell knows of the block that holds it.
  struct TerritoryBlock {
    int64_t unionUid = 0;  // the alliance; nobody below 1
    uint16_t centerX = 0, centerZ = 0;
    uint16_t groupId = 0;  // of the cell: 0 while it is free
    uint8_t size = 0;      // one side of the square, in cells
    uint8_t colorIndex = 0;
    uint32_t version = 0;    // lower ones claim their cells first; 0 while the block is being built
    bool isActive = false;   // its land reaches a starter block
    bool isStarter = false;  // of the cell: at the centre of a starter block
    bool operator==(const TerritoryBlock&) const = default;
    BOOST_DESCRIBE_CLASS(TerritoryBlock, (),
                         (unionUid, centerX, centerZ, groupId, size, colorIndex, version, isActive,
                          isStarter),
                         (), ())
  };
  // Where a castle may stand: on active land of the player's alliance, on free land beside it, on free
  // land or that of the league.
  enum class EAreaValidType { InUnion, OutAndLink, OutAndLeague };
  BOOST_DESCRIBE_NESTED_ENUM(EAreaValidType, InUnion, OutAndLink, OutAndLeague)

  // The world and its frames (territory_manager.cpp). The grid is made once, with the first map.
  void OnMapLoad();
  void OnMapUnload();  // the blocks stay
  void OnGameUnload();
  void Update();

  // Blocks, from the rules. The last three colours are those of inactive land, and of a place where a
  // block can or can't be built.
  void InitData(const std::vector<engine::Color>& colors);
  void InitBlocks(std::vector<TerritoryBlock> doneBlocks, std::vector<TerritoryBlock> buildBlocks);
  void CreateBlock(int64_t unionUid, int x, int z, uint8_t size, uint8_t colorIndex,
                   uint32_t version, bool isStarter);
  void CreateBlockByWorldPos(int64_t unionUid, float worldX, float worldZ, uint8_t size,
                             uint8_t colorIndex, uint32_t version, bool isStarter);
  void DelBlock(int x, int z);
  void DelBlockByWorldPos(float worldX, float worldZ);
  void ClearData();
  void SetVersion(int version);  // for the rules alone
  int GetVersion() const;
  void SetPlayerData(int64_t unionUid, int serverId);
  void UnionJoinLeague(const std::vector<int64_t>& unionUid);
  void ClearLeagueData();

  // Whose land it is; 0 for nobody's.
  int64_t GetBlockUnionUid(float worldX, float worldZ);
  int64_t GetActiveBlockUnionUid(float worldX, float worldZ);
  // The alliances whose active land touches the block at a place. The size doesn't matter.
  std::vector<int64_t> GetConnectUnion(float worldX, float worldZ, int size);

  // Whether a castle may stand there, by `AreaValidType`, if it may for all other reasons. The rules hear
  // when the land's part of the answer changes (territory_manager_placement.cpp).
  bool IsWorldPosValid(bool isStarter, engine::Vec3 pos, float size, bool isValidArea);
  bool IsPosValid() const;    // the land's part of the last answer
  bool IsTempActive() const;  // the block would be active there
  // The square that shows where a block would come to stand. One that joins the map also shows the border
  // that the land would get.
  void CreateTempBlock(float worldX, float worldZ, bool isStarter, uint8_t size, float scale,
                       bool joinMap, uint8_t colorIndex);
  void DelTempBlock(bool joinMap);
  bool tempBlockCanBuild() const;
  void tempBlockCanBuild(bool canBuild);

  // Borders (territory_manager_drawing.cpp).
  void ChangeUnionFlagColor(int64_t unionUid, uint8_t colorIndex);
  void SetFilterState(bool isOn);  // whether they are shown

  EAreaValidType AreaValidType = EAreaValidType::InUnion;
  BOOST_DESCRIBE_CLASS(TerritoryManager, (Singleton<TerritoryManager>), (AreaValidType), (), ())

 private:
  // Proof that the caller has the lock. The rules have none, so nothing that asks for it is theirs.
  using Held = std::lock_guard<std::mutex>;

  enum class BlockWaitState { Create = 1, Del = 2 };
  enum class TempBlockState { None, Hide, Show };

  // Connected cells of one alliance.
  struct Group {
    std::vector<int> cells;  // keys
    bool isActive = false;
    uint8_t colorIndex = 0;  // of the block that joined last
    bool hasChanged = false;
  };
  // What a border line surrounds.
  struct DrawData {
    std::vector<int> keys;
    int colorIndex = 0;
    MapAreaLineEnum type = MapAreaLineEnum::Solid;
  };
  // How the temporary block looks.
  struct TempLook {
    float scale;
    bool joinMap;
    int colorIndex;
  };

  static constexpr uint16_t tempConnectGroup = 1;  // the border of the block that is being placed
  static constexpr int firstGroupId = 10;
  static constexpr int inactiveColor = -1;  // any unknown one reads as that of inactive land

  // Cells. One outside the grid reads as free.
  engine::Vec2i CellPos(float worldX, float worldZ) const;
  engine::Vec2 CellCenter(engine::Vec2i cell) const;
  const TerritoryBlock& BlockAt(int x, int z) const {
    static constexpr TerritoryBlock free{};
    bool isInMap = x >= 0 && z >= 0 && x < mapSize_.x && z < mapSize_.y;
    return isInMap ? allBlocks_[x * mapSize_.y + z] : free;
  }
  TerritoryBlock& CellAt(int key) {  // one of the grid's
    return allBlocks_[(key >> 16) * mapSize_.y + (key & 0xFFFF)];
  }
  // The cells that share an edge with one: above, right, below, left.
  template <class Visit>
  static void GetSideBlockPos(int x, int z, Visit visit) {
    visit(x, z + 1);
    visit(x + 1, z);
    visit(x, z - 1);
    visit(x - 1, z);
  }
  // A block's square, and the part of an area that lies in the grid.
  static engine::RectInt BlockRange(TerritoryBlock block);
  static bool Covers(TerritoryBlock block, engine::Vec2i cell);
  engine::RectInt InMap(engine::RectInt area) const;
  // The cells of an area, column by column.
  template <class Visit>
  void GetBlockRangeKeys(const engine::RectInt& area, Visit visit) const {
    engine::RectInt cells = InMap(area);
    for (int x = cells.x; x < cells.right(); ++x) {
      for (int z = cells.y; z < cells.top(); ++z) visit(x, z);
    }
  }

  void TakeWaitingBlocks(const Held& held);
  void ClearLogicData(const Held& held);
  // On the main thread, unless the era is over by then: what belongs to dropped blocks or to a world that
  // was left never arrives.
  void QueueOnMainThread(const Held& held, const int& era, Delegate<void()> action);

  // Ownership, on a worker (territory_manager_ownership.cpp)
  void AsyncCalBelongs();
  bool CalChangedBlocks(const Held& held);
  bool CalDelBlock(const Held& held, int key);
  bool DelBuildBlock(const Held& held, int key);
  void DissolveGroups(const Held& held, engine::RectInt area);
  void ClaimCells(const Held& held);
  void CalDoneBlock(const Held& held, const TerritoryBlock& newBlock);
  uint16_t JoinGroups(const Held& held, uint16_t one, uint16_t other);
  void FinishGroups(const Held& held);
  bool AddBuildBlocks(const Held& held);
  void CalBuildBlocks(const Held& held);
  std::vector<int> FreeCells(const Held& held, TerritoryBlock block) const;
  uint16_t GetNewGroupId(const Held& held);
  void ReceiveGroup(const Held& held, uint16_t groupId);
  void NoteChange(const Held& held, uint16_t groupId);
  int CountInactive(const Held& held) const;

  // Placement (territory_manager_placement.cpp)
  bool IsLandValid(const Held& held, bool isStarter, engine::Vec3 pos, float size);
  bool AreCornersFree(const Held& held, engine::Vec3 pos, float size) const;
  bool IsLinked(const Held& held, engine::Vec2i cell) const;
  bool IsPosInBuildList(const Held& held, int x, int z) const;
  void UptTempBlock(engine::Vec2i cell);
  void LoadTempBlock();
  void OnTempBlockLoaded(Ref<engine::Entity> loaded);
  void ShowTempBlock();
  void SetRenderBlockPos(engine::Vec2 place);
  void SetTempRenderColor(int colorIndex);
  int VerdictColor() const;
  void ClearObjData();
  void TakeTempRequests(const Held& held);
  void CalTempBlock(const Held& held);
  void SetTempBlockShow(const Held& held);
  void SetTempBlockHide(const Held& held);

  // Drawing (territory_manager_drawing.cpp)
  engine::Color ColorOf(int colorIndex) const;
  void UpdateViewMap(const Ref<IMessage>& msg);
  void UptDrawList(const Held& held, int groupId, const std::vector<int>& keys, int colorIndex,
                   MapAreaLineEnum type);
  void ClearDrawList(const Held& held, int groupId);
  void AsyncCalGroupsInView();
  std::set<int> GroupsInView(const Held& held) const;
  void DrawGroup(const Held& held, int group);
  void ChangeLineColor(const Held& held, int group, int colorIndex);
  std::set<int> ForgetLines(const Held& held);
  void DeleteLines(const std::set<int>& groups);  // without the lock, as rules may stand in here

  // The main thread's own.
  bool paramsInit_ = false;  // the grid stands
  bool needCalBlocks_ = false;
  std::vector<TerritoryBlock> waitThreadDoneList_, waitThreadBuildList_;
  std::vector<int> waitThreadDelList_;
  std::vector<engine::Color> allColors_;
  std::unordered_set<int64_t> leagueUnionUid_;  // in a league with the player's alliance
  engine::RectInt lastView_;                    // cells that the camera sees
  int version_ = 0;
  std::atomic<int64_t> unionUid_ = 0;  // the player's alliance; workers read it
  std::atomic<bool> viewChange_ = false;  // there may be other lines to draw; workers set it, too

  bool isPosValid_ = false, isTempActive_ = false, isTempBlockCanBuild_ = false;
  TerritoryBlock tempBlock_;
  std::vector<BlockWaitState> tempProcessList_;
  std::optional<TempLook> tempLook_;  // none while it is hidden
  engine::Vec3 tempBlockPos_;
  bool isTempBlockLoading_ = false;
  Ref<Vorn::Res::AssetReference> tempBlockAsset_;
  Weak<engine::Transform> trsTempBlock_;

  // Written under the lock by the main thread alone, which reads them without.
  engine::Vec2i mapSize_;  // columns and rows
  float scale_ = 0;        // one side of a cell
  bool allBlocksInit_ = false;
  int blocksEra_ = 0, linesEra_ = 0;

  // Under the lock.
  std::mutex locker_;
  std::vector<TerritoryBlock> allBlocks_;        // the grid, column by column
  std::map<int, TerritoryBlock> allDoneBlocks_;  // by the key of their centre
  std::map<int, TerritoryBlock>
      allBuildBlocks_;                     // under construction, each with a group of its own
  std::vector<Group> groupedBlocks_;       // by id; released ones are empty
  std::vector<uint16_t> receivedGroupId_;  // released ids, to be given again
  std::vector<TerritoryBlock> waitDoneList_, waitBuildList_;
  std::vector<int> waitDelList_;
  std::vector<int> claimList_;         // centres of blocks that claim their cells in this run
  std::vector<uint16_t> changedList_;  // groups that are to be finished in this run

  TerritoryBlock tempThreadBlock_;
  TempBlockState tempBlockState_ = TempBlockState::None;
  std::set<int> tempBlockGroup_;  // groups that its border surrounds instead of their own

  engine::RectInt threadView_;
  std::map<int, DrawData> drawGroup_;  // by group
  std::set<int> curShowGroups_;        // those with a line
  std::set<int> changedGroup_;         // whose line is out of date
};

}  // namespace client
