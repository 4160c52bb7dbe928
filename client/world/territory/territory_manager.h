#pragma once
#include <memory>
#include <set>
#include <unordered_set>
#include <vector>

#include "client/core/event_manager.h"
#include "client/core/singleton.h"
#include "engine/base/describe.h"
#include "engine/math/math.h"

namespace client {

template <class T>
class Locked;
struct TerritorySquare;
struct TerritoryWork;
struct TerritoryFound;
struct TerritoryNews;

// The alliances' territories on the world map. The rules hand over blocks, squares of cells that
// belong to an alliance. Workers find out who holds which cell, and which borders are in view
// (TerritoryWork); `Update` gives them what has changed, and shows what they have found. A key is a
// cell's place: GameUtility::TerritoryPosToKey.
class TerritoryManager : public Singleton<TerritoryManager> {
 public:
  // A block, and what a cell knows of the block that holds it.
  struct TerritoryBlock {
    int64_t unionUid = 0;  // the alliance; nobody below 1
    uint16_t centerX = 0, centerZ = 0;
    uint16_t groupId = 0;  // group of the cell; 0 while it is free
    uint8_t size = 0;      // one side of the square, in cells
    uint8_t colorIndex = 0;
    // Blocks with a lower version claim their cells first; 0 while the block is being built.
    uint32_t version = 0;
    bool isActive = false;   // the block's land reaches a starter block
    bool isStarter = false;  // the cell is the centre of a starter block
    bool operator==(const TerritoryBlock&) const = default;
    BOOST_DESCRIBE_CLASS(TerritoryBlock, (),
                         (unionUid, centerX, centerZ, groupId, size, colorIndex, version, isActive,
                          isStarter),
                         (), ())
  };
  // Where a castle may stand: on active land of the player's alliance, on free land beside it, on
  // free land or that of the league.
  DEFINE_NESTED_ENUM(EAreaValidType, InUnion, OutAndLink, OutAndLeague)

  TerritoryManager();
  ~TerritoryManager() override;

  // The world and its frames (territory_manager.cpp). The map is measured once, with the
  // first world.
  void OnMapLoad();
  void OnMapUnload();  // the lines go, the blocks stay
  void OnGameUnload();
  void Update();

  // Blocks, from the rules. The last three colours are those of inactive land, and of a place where
  // a block can or can't be built.
  void InitData(const std::vector<engine::Color>& colors);
  void InitBlocks(std::vector<TerritoryBlock> doneBlocks, std::vector<TerritoryBlock> buildBlocks);
  void CreateBlock(int64_t unionUid, int x, int z, uint8_t size, uint8_t colorIndex,
                   uint32_t version, bool isStarter);
  void CreateBlockByWorldPos(int64_t unionUid, float worldX, float worldZ, uint8_t size,
                             uint8_t colorIndex, uint32_t version, bool isStarter);
  void DelBlock(int x, int z);
  void DelBlockByWorldPos(float worldX, float worldZ);
  void ClearData();
  void SetVersion(int version);  // a version that only the rules read
  int GetVersion() const;
  void SetPlayerData(int64_t unionUid, int serverId);
  void UnionJoinLeague(const std::vector<int64_t>& unionUid);
  void ClearLeagueData();

  // The alliance whose land a place is; 0 for nobody's.
  int64_t GetBlockUnionUid(float worldX, float worldZ);
  int64_t GetActiveBlockUnionUid(float worldX, float worldZ);
  // The alliances whose active land touches the block at a place. The size doesn't matter.
  std::vector<int64_t> GetConnectUnion(float worldX, float worldZ, int size);

  // Whether a castle may stand there, by `AreaValidType`, if it may for all other reasons. The
  // rules hear when the land's part of the answer changes (territory_manager_placement.cpp).
  bool IsWorldPosValid(bool isStarter, engine::Vec3 pos, float size, bool isValidArea);
  bool IsPosValid() const;    // whether the land allowed the place that was asked about last
  bool IsTempActive() const;  // whether the block that is being placed would be active
  // The square that shows where a block would come to stand. One that joins the map also shows the
  // border that the land would get.
  void CreateTempBlock(float worldX, float worldZ, bool isStarter, uint8_t size, float scale,
                       bool joinMap, uint8_t colorIndex);
  void DelTempBlock(bool joinMap);
  bool tempBlockCanBuild() const;
  void tempBlockCanBuild(bool canBuild);

  // Borders of the territories
  void ChangeUnionFlagColor(int64_t unionUid, uint8_t colorIndex);
  void SetFilterState(bool isOn);  // whether borders are shown, in later worlds, too

  EAreaValidType AreaValidType = EAreaValidType::InUnion;
  BOOST_DESCRIBE_CLASS(TerritoryManager, (Singleton<TerritoryManager>), (AreaValidType), (), ())

 private:
  engine::Vec2i CellPos(float worldX, float worldZ) const;
  engine::Vec2 CellCenter(engine::Vec2i cell) const;
  engine::Color ColorOf(int colorIndex) const;
  void UpdateViewMap(const Ref<IMessage>& msg);
  void HandOver(TerritoryWork& work);
  void Show(const TerritoryFound& found);
  std::set<int> ForgetLines();
  void DeleteLines(const std::set<int>& groups);

  // Placement (territory_manager_placement.cpp)
  bool IsLandValid(bool isStarter, engine::Vec3 pos, float size);
  bool AreCornersFree(engine::Vec3 pos, float size) const;
  bool IsPosInBuildList(int x, int z) const;  // whether something is being built on a cell
  void UptTempBlock(float x, float z);
  void SetRenderBlockPos(float x, float z);
  void SetTempRenderColor(int colorIndex);
  int VerdictColor() const;
  void ClearObjData();  // the square goes until it is to show again

  engine::Vec2i mapSize_;       // columns and rows of the map
  float scale_ = 0;             // one side of a cell, in world units
  bool paramsInit_ = false;     // the map is known
  bool allBlocksInit_ = false;  // the rules have told all blocks; until then these wait
  int version_ = 0;
  std::vector<engine::Color> allColors_;
  int64_t unionUid_ = 0;                        // the player's alliance
  std::unordered_set<int64_t> leagueUnionUid_;  // alliances in a league with the player's

  const std::shared_ptr<Locked<TerritoryWork>> work_;
  const std::unique_ptr<TerritoryNews> news_;
  bool needCalBlocks_ = false, viewChange_ = false, areColorsNew_ = false;
  engine::RectInt lastView_;  // cells that the camera sees
  bool isFilterOn_ = true;
  int visit_ = 0;  // counts visits, so that no line is drawn in a world that was left

  // The block that is being placed.
  bool isPosValid_ = false, isTempActive_ = false, isTempBlockCanBuild_ = false;
  bool isVerdictTold_ = true;  // not after a return, when the rules know of no verdict
  TerritoryBlock tempBlock_;
  bool hasTempBorder_ = false;
  const Ref<TerritorySquare> square_;
};

}  // namespace client
