#pragma once
#include <memory>

#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/world/fog/fog_config.h"
#include "client/world/fog/fog_grid.h"
#include "client/world/fog/ilegion_simulate.h"
#include "engine/frame/routine.h"

namespace engine {
class Camera;
}

namespace client {

struct FogEffects;
struct FogMask;
struct FogPicture;
class FogSelContainer;
class FogSimulateManager;
class OfflineFogManager;
class UnionFakeFogManager;
class WorldFogData;

// The fog of war over the world: who has explored what, how that looks, and how it changes.
//
// The server's grid covers the world with square fog points, whose state WorldFogData keeps. Around
// it lies a margin that is always fog; together they make the client's grid, with a texel for each
// point in a mask that shaders read. The mask shows the fog as the player sees it: it lacks what
// scouts and alliances hold open for a while. Positions of the server's grid are meant unless
// another is told.
//
// FogGrid knows the grids, FogMask the texels, FogPicture what is drawn, and FogEffects what plays.
class BigworldFogManager : public ModuleManager<BigworldFogManager>, public ILegionSimulate {
 public:
  BigworldFogManager();
  ~BigworldFogManager() override;

  // Beginning, end and mask of the fog (bigworld_fog_manager.cpp). `Init` reads the rules'
  // settings, `Run` shows the fog.
  virtual void Init();
  virtual void Run();
  virtual void Stop();  // what is known of the world's fog stays
  void Destroy() override;
  void Tick(float deltaTime) override;

  // Shows the fog that the server's bytes tell, and holds squares of the side `arena` open around
  // these places.
  void RunWithFogBytes(Bytes byteArray, int arena, std::vector<engine::Vec2> worldPos);
  void RunWithFogData(Bytes NetBlockStates, std::vector<uint64_t> NetBitMap);
  void RunWithAllFog();
  void UpdateFogData(std::vector<uint64_t> fogData);
  void TestServerData();

  void DisableFog();  // shaders see no fog from any height, until `RecoveryFog`
  void RecoveryFog();
  void ResetGlobalTexture();
  void SetFogMaskParams();
  void UpdateSoftMask();  // the next frame draws the soft edge anew
  void ClearFogData();    // clears the picture of all fog, until the next change
  void CloseAllUnused();
  void OnDrawGizmos();  // the fog points and the mask, for who looks for mistakes

  // The explored part of the world, as the player sees it.
  float GetUnCoverFogProcess() const;
  engine::Vec2i FogSize() const;          // size of the client's grid
  engine::Vec2i ServerFogOffset() const;  // place of the server's grid in the client's
  std::vector<engine::Color32> GetColors(int startX, int startY, int fogSize) const;
  static bool IsFogFromColor(engine::Color32 color);
  static bool IsOpaqueFogFromColor(engine::Color32 color);

  // Changes texels, by positions of the client's grid. True when they changed.
  bool SetRenderMaskColor(int colIdx, int colIdy, bool isFog);
  bool SetFog(int clientFogLogicX, int clientFogLogicY, bool isFog);
  void UncoverFog(engine::Vec2i clientFogPos);
  engine::Vec2i ServerToClientFogIndex(engine::Vec2i serverFogPos) const;
  engine::Vec2i ServerToClientFogIndex(int x, int y) const;
  // The shaders see the changes after a while, all at once. Later calls join the first one.
  void SetColorBufferDirty(Delegate<void()> callback, bool isReraster, bool isNextFrameFire);
  void SetColorBufferDirty(float delay);

  // Fog that the client holds open for a while.
  void CommitPosArenaFogChange(int arena, std::vector<engine::Vec2> worldPos, bool permanent);
  void FillTempFogData(int arena, std::vector<engine::Vec2> tempData);
  bool IsInTempFogData(int x, int y) const;
  // Answers who goes on with the scouts while the world doesn't show.
  Ref<OfflineFogManager> CreateOfflineFogManager();

  // Sizes of the server's grid, known from `Init` on.
  int FogPointCountPerSide() const;
  int FogPointCount() const;
  int FogBlockSize() const;
  int FogBlockCountPerSide() const;
  int FogTransBitMapCount() const;  // number of blocks
  int FogBlockStateCount() const;   // bytes for the states of the blocks

  // Queries (bigworld_fog_queries.cpp). In conversions, a point's corner is its lower one.
  engine::Vec2i ConverWorldPosToServerFogPos(engine::Vec2 worldPos) const;
  engine::Vec2i ConverWorldPosToServerFogPos(float x, float y) const;
  engine::Vec2 ConvertFogLogicPosToWorldPos(engine::Vec2i p) const;
  engine::Vec3 ConvertFogLogicToWorldPosCenter(engine::Vec2i p) const;
  std::vector<engine::Vec2i> ConvertFogLogicToWorldAllLogicIndex(engine::Vec2i clientFogPos) const;
  engine::Vec2i ConvertFogLogicToWorldLogicCenterIndex(engine::Vec2i p) const;
  engine::Vec2i ConvertWorldLogicToFogLogicIndex(engine::Vec2i tile) const;

  // Whether there is fog. Nowhere while the fog doesn't run; else also everywhere outside the grid.
  // "Oquare" leaves out fog that is fading.
  bool CheckOccFogAtWorldPos(engine::Vec2 pos) const;
  bool CheckOccFogAtWorldPos(float x, float y) const;
  bool CheckOccOquareFogAtWorldPos(engine::Vec2 pos) const;
  bool CheckOccOquareFogAtWorldVec3Pos(engine::Vec3 cityWorldPos) const;
  bool CheckFogDataAtRenderPos(engine::Vec2i p, bool includeTranspart) const;
  bool CheckOccFogAtRenderByFogData(int dataX, int dataY, bool includeTranspart) const;
  // Whether the server has fog there, whatever is held open. Outside the grid there is none.
  bool CheckOccFogAtFogDataPos(engine::Vec2i p) const;

  // Whether a tap on the screen hits fog. The rules hear of it if `bSelected` is true.
  bool CheckRayOccFog(const Ref<engine::Camera>& worldCamera, engine::Vec2 tapScreenPos,
                      bool bSelected);
  // Whether the square that is scouted from here has any fog left.
  bool CheckFogBlockExit(engine::Vec2 worldPos, int fogscoutArena) const;
  // Whether clear ground leads from a place to the edge of a fogged block.
  bool CheckFogReachable(engine::Vec2i endFogPos, engine::Vec2 startWorldPos, int fogBlockSize);
  bool FindTargetFogAroundReachable(engine::Vec2i startPos, int fogBlockSize,
                                    engine::Vec2i endFogPos);
  // Takes a step of the way to a fogged block; `flag` tells that the point before was fog.
  bool CheckUnCoverFogReachable(engine::Vec2i fogPos, engine::Vec2i endFogPos, int fogBlockSize,
                                bool& flag);
  bool CheckFindPathReachable(engine::Vec2i startPos, engine::Vec2i endPos, int fogBlockSize);
  engine::Vec2i FindNearFogPos(engine::Vec2i serverFogPos,
                               std::vector<engine::RectInt> otherExploreRect) override;

  // Changes of the fog (bigworld_fog_changes.cpp). Those that aren't `permanents` leave the
  // server's state alone.
  void SetFogs(std::vector<engine::Vec2i> fogPoses, bool isFog, bool permanents) override;
  bool UnCoverNotReachableFog(engine::Vec2i fogVec, int fogscoutArena, int ServerCount) override;
  void DigFogByRect(engine::Rect fogRect);
  // Digs squares around a place: at once, or ring by ring from the inside, with an effect.
  void DigFogRect(engine::Vec2 worldPos, std::string gfxPath, int width, bool immediate);
  void DigHollowFogRect(engine::Vec2 worldPos, int width, int hollowOffset, bool isFog,
                        bool immediate, bool isTemp);
  engine::Routine DelayCommitSetFogs(std::string expandPath, engine::Vec2 worldPos,
                                     std::vector<std::vector<engine::Vec2i>> fogs, bool isFog,
                                     bool permanents);

  // Animations of the fog, by positions of the client's grid. Fog that is laid stands when its
  // animation has ended.
  void CoverFog(engine::Vec2i clientFogLogicPos);
  void PlayFogsUncover();
  void PlayFogUncover(engine::Vec2i clientFogPos);

  // Marks for what the player has chosen, and for what is being explored. Areas are given
  // in fog points.
  void SelectFog(engine::Vec2i fogLogicIndex);
  void CancelSelectFog();
  void SelectFogArea(engine::Vec2 fogAreaCenter, engine::Vec2 fogSize);
  void ExploreFog(int64_t id, engine::Vec2 fogAreaCenter, engine::Vec2 fogSize) override;
  void CancelExploreFog(int64_t id) override;
  Ref<FogSelContainer> SpwanExploreSelContainer();

  void CreateScoutTask(int64_t uid, std::vector<engine::Vec2> legionPath, float speed, float radius,
                       float totalTime, float passTime, bool bTemp) override;
  void DelScoutTask(int64_t uid) override;

  // The part of the world that the latest change touched, and whether it lifted the fog.
  DelegateList<void(engine::Rect, bool)> OnFogChange;
  engine::Rect LastUnCoverFogRect;
  BOOST_DESCRIBE_CLASS(BigworldFogManager, (ModuleManager<BigworldFogManager>),
                       (OnFogChange, LastUnCoverFogRect), (), ())

 private:
  struct DirtyData {
    bool IsDirty = false;
    float LastDetalTime = 0, TotalTime = 0;
    DelegateList<void()> CallBack;
  };
  // Points by their distance from a centre, the nearest first.
  using Rings = std::vector<std::vector<engine::Vec2i>>;

  bool CheckFuncRun() const;
  float ExactCellSize() const;
  bool WaitsForWorld(const Delegate<void()>& start);
  bool WaitsForFog(const Delegate<void()>& change);

  void OnPreviewChanged(const Ref<IMessage>& message);
  void CheckMaskVisible();
  std::vector<engine::Vec2i> HeldOpen() const;
  void MainThreadSubmitFogData();
  void UpLoadTextureBuffer();

  // The fog in that scouting square which holds a point.
  std::vector<engine::Vec2i> FindScoutSquare(engine::Vec2i p, int side) const;
  Rings FindRings(engine::Vec2 worldPos, int width, int hollowOffset, bool onlyFog) const;
  void CommitRings(const std::string& effect, engine::Vec2 worldPos, const Rings& rings, bool isFog,
                   bool immediate, bool permanents);
  void OnCoverDone();
  void LayFog(engine::Vec2i clientFogPos);
  void Mark(const Ref<FogSelContainer>& mark, engine::Vec2 center, engine::Vec2 size);

  bool isInit_ = false, isRun_ = false;
  bool isDisabled_ = false;  // the rules hide the fog, until they recover it or it starts anew
  DelegateList<void()> toldEarly_;  // calls that wait for the next world
  int runs_ = 0;                    // counts the fog's runs, so that a dig of an earlier one ends
  FogConfig config_;
  FogGrid grid_;
  const std::unique_ptr<FogMask> mask_;
  const Ref<FogPicture> picture_;
  const std::unique_ptr<FogEffects> effects_;

  bool isThreadProcessing_ = false;            // the mask is filled, which ends in the next frame
  std::vector<engine::Vec2i> lastUncoverFog_;  // points that wait for their animation
  DirtyData dirtyData_;
  bool isNeedToUpdateViewLandBake_ = false;
  bool hasNewFog_ = false;  // the next frame tells of new fog
  static constexpr int noBand = -1;
  int maskBand_ = noBand;  // band of camera heights for which the mask was last shown or hidden

  Ref<WorldFogData> worldFogData_;
  Ref<FogSimulateManager> localFogSimualteService_;
  Ref<UnionFakeFogManager> unionFogManager_;
};

}  // namespace client
