#pragma once
#include <array>
#include <map>

#include "client/core/event_manager.h"
#include "engine/base/describe.h"
#include "engine/math/math.h"
#include "engine/ui/vertex_helper.h"

namespace client {

// Level-of-detail variants of models.
BOOST_DEFINE_ENUM_CLASS(QualityLod, Default, LOD1, LOD2, LOD3, MAX)

// Constants, small records and message numbers that many subsystems share.
class GameDefine {
 public:
  // Masks of the engine's layers. A layer that the project lacks counts as the last one.
  static int fogLayerMask();
  static int worldActorLayerMask();  // all layers but fog and terrain
  static int noFogLayerMask();
  static int INT_INVISIBLE_LAYER();

  // Folders of the client's files, with a slash at the end
  static std::string BattleRecordPath();
  static std::string GuideBattleRecordPath();
  static std::string CacheLogPath();
  static std::string CacheImgPath();

  // The AES key, 32 bytes, of packed Lua chunks and of the stored patch manifest. Lua can't read
  // it.
  static Bytes luaKey();

  // Measures of the screen in pixels. The edge limit of drags and the centre are worked out once.
  static float ClickCityBias();
  static engine::Vec2 DragLegionEdgeLimit();
  static engine::Vec2 ScreenCenter();

  // The city's place, and the cells that its corners lack
  static int CITY_BUILD_INGORE();
  static engine::Vec3 CITY_ROOT_OFFSET();
  // Whether a rectangle contains a cell: all four edges belong to it.
  static bool ContainEdges(const engine::RectInt& rect, const engine::Vec2i& pos);

  // Frame rates, and the interval for checks of released resources
  static constexpr int HIGH_FRAME_RATE = 60;
  static constexpr int TARGET_FRAME_RATE = 30;
  static constexpr int RELEASE_RES_CHECK_Interval = 3;

  // Names of the engine's layers
  static constexpr const char* TERRIAN_LAYER = "TerrianLayer";
  static constexpr const char* INVISIBLE_LAYER = "InVisableLayer";
  static constexpr const char* ACTOR_LAYER = "ActorLayer";
  static constexpr const char* DEFAULT = "Default";
  static constexpr const char* ShowUIModelLayer = "UIModelLayer";
  static constexpr const char* FogLayer = "FogLayer";
  static constexpr const char* MarkLayer = "marklayer";
  static constexpr const char* EndlessLayer = "EndlessLayer";
  static constexpr const char* CardLayer = "CardLayer";

  // Addresses of assets
  static constexpr const char* PREFAB_PATH = "models/prefabs/";
  static constexpr const char* linePathResStr = "models/prefabs/linepath";
  static constexpr const char* CITYBUILD_NODE = "models/prefabs/citybuild";
  static constexpr const char* CASTLEARENAPLACE_PATH = "models/prefabs/castlearena_place";
  static constexpr const char* CASTLEARENA_PATH = "models/prefabs/castleArena";
  static constexpr const char* CITY_WALL_COLLIDER = "models/prefabs/chengqiangbox";
  static constexpr const char* UnionMarkPathResStr = "models/prefabs/gfx_common_sign";
  static constexpr const char* CASTLELAND_PATH = "models/prefabs/p1010_insideland";
  static constexpr const char* GUIDE_CASTLELAND_PATH = "models/prefabs/p1010_insideland_01";
  static constexpr const char* CITYBUILD_SELECTED_NODE = "models/prefabs/selected_Build";
  static constexpr const char* UnionTerritoryTempBlock = "models/prefabs/gfx_common_territory";

  // Sounds of buttons and toggles, and the seconds before the next click counts
  static constexpr float BtnClickCD = 0.15f;
  static constexpr float ToggleClickCD = 0.15f;
  static constexpr const char* Btn_ClickClipPath = "audio/btn_click";
  static constexpr const char* Btn_disableClipPath = "audio/gray_btn";
  static constexpr const char* Toggle_ClickClipPath = "audio/toggle_click";
  static constexpr const char* sliderDragClipPath = "audio/sliding_bar";

  // Sizes of the city's building grid
  static constexpr int CITY_BUILD_MAX_LENGTH = 55;
  static constexpr int _CITY_BUILD_INGORE = 13;
  static constexpr float CITY_PER_GRIDE_LENGTH = 0.0635f;
  static constexpr float CITY_PER_GRIDE_HALF_LENGTH = 0.03175f;
  static constexpr int CITY_GRIDE_LENGTH = 63;

  // Fading of audio, and the least height of fog
  static constexpr float audioFadeDuraction = 2.0f;
  static constexpr float minFogHeight = 20.0f;

  // Names of the device tables, and texts that mark graphics chips
  static constexpr const char* DeviceInfoPath = "Devices";
  static constexpr const char* DeviceInfoPathIOS = "DevicesIOS";
  static constexpr const char* AdrenoGpuKey = "adreno";
  static constexpr const char* MaliGpuKey_G = "mali-g";
  static constexpr const char* MaliGpuKey_T = "mali-t";

  // Limits for the work of one frame
  static constexpr float ProcessEmtpyEventDelay = 0.1f;
  static constexpr int ProcessEmptyMaxEventsCountOnce = 20;
  static constexpr int SpwanCountOneFrame = 5;
  static constexpr int SpwanCountOneFrame_outView = 2;
  static constexpr int ProcessActorBlockCount = 20;
  static constexpr int ProcessArmCountOneFrame = 4;
  static constexpr float PanelframeAwakeCount = 5.0f;
  static constexpr int CastleframeCount = 5;
  static constexpr int MAX_PROCESS_CASLTE_COUNT_ONEFRAME = 5;
  static constexpr int EmptySpawnPriorityInMap = 2;

  // Shape of the lines around alliance areas
  static constexpr float AllianceAreaLineSpan = 2.0f;
  static constexpr float AllianceAreaLineSpan_Lod = 6.0f;
  static constexpr float DefaultLodFactor = 2.0f;
  static constexpr float DefaultSolideFactor = 7.0f;
  static constexpr float BezierSpan = 0.0f;
  static constexpr int BezierSplitCount = 5;
  static constexpr float AllianceAreaLineWorldHeight = 0.01f;
  static constexpr float AllianceAreaLineTilingScale = 1.45f;
  static constexpr float AllianceAreaLineLodWorldHeight = 0.1f;
  static constexpr float PREIVEW_ALLIANCE_LINE_HEIGHT = 0.11f;

  // Heights of the ground's layers
  static constexpr float World_VTerrain_Y = 0.001f;
  static constexpr float City_Terrain_Y = 0.004f;
  static constexpr float City_Terrain_Decal_Y = 0.003f;
  static constexpr float City_Terrain_Grid_Y = 0.004f;
  static constexpr float City_Build_Y = 0.004f;

  // Limits for taps and drags
  static constexpr float _clickCityBias = 0.006f;
  static constexpr float edgeRatio = 0.1f;
  static constexpr float MAX_CAMERA_CHANGE_DELTA = 2.0f;
  static constexpr float Drag_Delta_High_Frame = 150.0f;
  static constexpr float Drag_Inertia_Low_Frame = 1.0f;

  // How often the main thread's queue looks for delayed actions, in seconds
  static constexpr float LOOM_CHECK_DELAY = 0.3f;

  // Heights and names for the shadows of armies
  static constexpr float ARM_POINT_SHADOW_HEIGHT = 0.02f;
  static constexpr float ARM_POINT_SHADOW_LERP_HEIGHT = 5.0f;
  static constexpr const char* AnimBakeShadowName = "Shadow";
  static constexpr const char* PointShadowName = "SimpleShadow";
  static constexpr float Default_ARM_BOX_SIZE = 3.0f;

  // Limits for saving battery
  static constexpr float Low_Battery_Warning = 0.4f;
  static constexpr float Low_Battery_Tick_DeltaTime = 0.15f;
  static constexpr float Idle_Low_Battery_Delay = 300.0f;

  // Numbers of cells in the world map
  static constexpr int BIG_WORLD_CELL_COUNT = 10;
  static constexpr int BIG_WORLD_BASE_CELL_COUNT = 2;

  // Offsets, colour and sizes for the city
  static constexpr engine::Vec3 CITY_OFFSET_View{0, 0, -0.03f};
  static inline int CITY_BUILD_SET_LENGTH = 55;  // cells along a side of the player's own city
  static constexpr engine::Color CITY_HIT_COLOR{2, 0.2f, 0, 0};
  static constexpr int NOWALK_BUILDING_TYPE = 53;
  static constexpr engine::Vec2 CityBuildingOffset{4, 4};

  // Texture offsets of area lines; colours and sizes of the user interface
  static constexpr float UvOffset1 = 5;
  static constexpr float UvOffset2 = 4;
  static constexpr float UvOffset3 = 1.45f;
  static constexpr float UvOffset4 = 1.87f;
  static constexpr float UvOffset5 = 1;
  static constexpr engine::Vec2 UIGrayUV1 = engine::UiVertex::gray;
  static constexpr engine::Color32 Color32White{255, 255, 255, 255};
  static constexpr engine::Color32 Color32Black{0, 0, 0, 0};
  static constexpr engine::Color32 Color32Gray{128, 128, 128, 255};
  static constexpr engine::Vec2 halfOne{0.5f, 0.5f};
  static constexpr engine::Vec2 UIParticleMaskOffset{500, 500};
  static constexpr engine::Vec2 UIBigBgImageSize{2520, 1080};

  // Length of an army's path, and offset of the fog's centre
  static constexpr engine::Vec2 ArmPathRange{0.1f, 4};
  static constexpr engine::Vec2 fogCenterOffset{6, 6};

  // Names and endings of assets
  static constexpr const char* EffectPointName = "effects";
  static constexpr const char* PrefabPostfix = ".prefab";
  static constexpr const char* ResQualityPostfix_Low = "LOD1";
  static constexpr const char* LodQuality_Lod2 = "LOD2";

  // Constants of the map and its terrain
  // A place far off the map, which stands for "no position".
  static constexpr engine::Vec3 InvalidatePosition{-2000, 0, 2000};
  static constexpr float WaterSpwanDelayDelta = 0.8f;
  static constexpr float MapUpdateViewDelayDelta = 0.2f;
  static constexpr float StaticVTTerrainHeight = -0.01f;
  static constexpr float WholeWorldTerrainHeight = -0.1f;
  static constexpr int MapTreeManagerDefaultPreloadCount_Max = 10;
  static constexpr int MapTreeManagerDefaultPreloadCount_Min = 5;
  static constexpr std::array<int, 4> OriginBaseMapIds{0, 1, 10, 11};
  static inline const std::map<int, int> LodMapTex2DArrayDic{{0, 0}, {1, 1}, {10, 2}, {11, 3}};

  // Lifetimes in seconds, and other limits
  static constexpr int MAX_SKILL_EFFECT_AUDIO_COUNT = 1;
  static constexpr int MAX_AUDIO_SOURCE_LIFE_TIME = 10;
  static constexpr int MAX_AUDIO_CLIP_LEFT_TIME = 10;
  static constexpr int MAX_EFFECT_LIFE_TIME = 10;
  static constexpr int MAX_CONNETCT_TIME = 5000;  // the limit for connecting, in milliseconds
  static constexpr int MAX_TREEACTOR_LIFE_TIME = 10;
  static constexpr int MAX_FOG_LIFE_TIME = 10;
  static constexpr int CAMERA_FOLLOWSPEED = 6;
  static constexpr float MAX_SCREEN_RATIO = 2.371f;

  // Layer masks for shadows
  static constexpr uint32_t U_DYNAMIC_SHADOW_LAYERMASK = 1;
  static constexpr uint32_t U_STATICK_SHADOW_LAYERMASK = 2;
  static constexpr int DYNAMIC_SHADOW_LAYERMASK = 1;
  static constexpr int STATICK_SHADOW_LAYERMASK = 2;
  static constexpr int DEFALUT_SHADOW_LAYERMASK = 3;
  static constexpr int CAST_SHADOW_OFF_LAYERMASK = 4;

  // An empty place of the map, and the message that shows or hides it.
  struct EmptyActorData {
    std::string UserData;
    engine::Vec3 Position;
    bool IsShow = false;
    BOOST_DESCRIBE_CLASS(EmptyActorData, (), (UserData, Position, IsShow), (), ())
  };
  class EmptyActorMsg : public IMessage {
   public:
    EmptyActorData Data;
    BOOST_DESCRIBE_CLASS(EmptyActorMsg, (IMessage), (Data), (), ())
  };

  // States of actors on the map, and the numbers of the messages that actors send to what draws
  // them
  DEFINE_NESTED_ENUM(MapMsg, NONE, VISIBLE_CASTLE, TITLE_STATE, SELECT_CASTLE,
                     ENABLE_CASTLE_COLLIDER, COLLISIONVAILD, SETBOXCOLLISIONSIZE, SHOWPLACECOLLIDER,
                     SHOWARENACOLLIDER, SELECT_SELF, SELECT_SELF_Long, SHOWREPLACEMODEL,
                     CITYBUILDVISIBLE, REPLACEMODELSCALE, Set_CanDelete, CONTROLCASTLEEFFECT,
                     PLAYSKILLEFFECT, MARK_COLOR, CITY_FILTER_EFFECT_SHOW)
  DEFINE_NESTED_ENUM(CityWorkerMsg, NONE, MOVING, SHOWSTATE)
  DEFINE_NESTED_ENUM(ArmRState, NONE, IDLE, WALK, IN_FIGHT, FightMove, IDLETrun)
  DEFINE_NESTED_ENUM(ArmState, NONE, PRE_IDLE, IDLE, PRE_WALK, WALK, PRE_FIGHT, FIGHT, Trun)
  DEFINE_NESTED_ENUM(FightEvent, SET_ROTTARGET, PLAY_EFFECT, CHANGE_MAIN)
  DEFINE_NESTED_ENUM(ArmMsg, NONE, UPDATE_BLOOD, FIGHT_STATE_CHANGE, FIGHT_MAIN_CHANGE,
                     FIGHT_Other_ENEMY, CREATARM, ARMFOGCHANGE, ARMHUDFOGCHANGE, SELECT_TARGET,
                     SELECT_SELF, Tap_SELF, SHOWARENACOLLIDER, COLLISIONVAILD, UPDATEARMDATA,
                     CHANGETODEATH, CHANGEFOLLOWPOS)
  DEFINE_NESTED_ENUM(CityBuildingMsg, NONE, OVERLARP, RECHANGEUID, BOXCOLLIDERVISIBLE,
                     GRIDSTENCILVISIBLE, BUILDLEVELUP, BUILDCHANGEPOS, CONTROLBUILDEFFECT,
                     PLAYBUILDSKILL, BEGINBUILDUPDATE, RESETBUILDINGUPDATE, BEGINBUILDUPDATECOLOR,
                     RESETBUILDINGUPDATECOLOR, SETBUILDSTAGINGSTATE, CONTROLBUILDLIGHT,
                     BUILDCASTSHADOW, CHANGEBUILDINGSCALE, CHANGEBUILDINGRORATE,
                     CHANGEBUILDINGSPACE, BUILDCONNECTCHANGE, MULTISETCOMMONRULER,
                     MULTIROTATECOMMONRULER, MULTISETROTATE, ONCHANGEBUILDMODEL, ONBUILDINGHIT,
                     GUIDEPLAYBUILDINGSKILL, PRELOADHDMAINBUILDING, VISIABLETRANS, SETSHADERVALUE,
                     CHANGERENDERQUEUE)
  DEFINE_NESTED_ENUM(SkillMsg, NONE, USEBUFF, USESKILL)
  DEFINE_NESTED_ENUM(EndlessMsg, DragValid, StateChange)
  DEFINE_NESTED_ENUM(EndlessState, Select, Normal, Hide)
  DEFINE_NESTED_ENUM(LodActorType, None, Castle, MyArmy, OtherArmy, Monster, Arm, ArmScale,
                     MapTerrain)
  DEFINE_NESTED_ENUM(FogBlockState, None, AllFog, ALLVisible, Both)

  DESCRIBE_LONG(
      GameDefine, (),
      (HIGH_FRAME_RATE, TARGET_FRAME_RATE, RELEASE_RES_CHECK_Interval, TERRIAN_LAYER,
       INVISIBLE_LAYER, ACTOR_LAYER, DEFAULT, ShowUIModelLayer, FogLayer, MarkLayer, EndlessLayer,
       CardLayer, PREFAB_PATH, linePathResStr, CITYBUILD_NODE, CASTLEARENAPLACE_PATH,
       CASTLEARENA_PATH, CITY_WALL_COLLIDER, UnionMarkPathResStr, CASTLELAND_PATH,
       GUIDE_CASTLELAND_PATH, CITYBUILD_SELECTED_NODE, UnionTerritoryTempBlock, BtnClickCD,
       ToggleClickCD, Btn_ClickClipPath, Btn_disableClipPath, Toggle_ClickClipPath,
       sliderDragClipPath, CITY_BUILD_MAX_LENGTH, _CITY_BUILD_INGORE, CITY_PER_GRIDE_LENGTH,
       CITY_PER_GRIDE_HALF_LENGTH, CITY_GRIDE_LENGTH, audioFadeDuraction, minFogHeight,
       DeviceInfoPath, DeviceInfoPathIOS, AdrenoGpuKey, MaliGpuKey_G, MaliGpuKey_T,
       ProcessEmtpyEventDelay, ProcessEmptyMaxEventsCountOnce, SpwanCountOneFrame,
       SpwanCountOneFrame_outView, ProcessActorBlockCount, ProcessArmCountOneFrame,
       PanelframeAwakeCount, CastleframeCount, MAX_PROCESS_CASLTE_COUNT_ONEFRAME,
       EmptySpawnPriorityInMap),
      (AllianceAreaLineSpan, AllianceAreaLineSpan_Lod, DefaultLodFactor, DefaultSolideFactor,
       BezierSpan, BezierSplitCount, AllianceAreaLineWorldHeight, AllianceAreaLineTilingScale,
       AllianceAreaLineLodWorldHeight, PREIVEW_ALLIANCE_LINE_HEIGHT, World_VTerrain_Y,
       City_Terrain_Y, City_Terrain_Decal_Y, City_Terrain_Grid_Y, City_Build_Y, _clickCityBias,
       edgeRatio, MAX_CAMERA_CHANGE_DELTA, Drag_Delta_High_Frame, Drag_Inertia_Low_Frame,
       LOOM_CHECK_DELAY, ARM_POINT_SHADOW_HEIGHT, ARM_POINT_SHADOW_LERP_HEIGHT, AnimBakeShadowName,
       PointShadowName, Default_ARM_BOX_SIZE, Low_Battery_Warning, Low_Battery_Tick_DeltaTime,
       Idle_Low_Battery_Delay, BIG_WORLD_CELL_COUNT, BIG_WORLD_BASE_CELL_COUNT),
      (CITY_OFFSET_View, CITY_BUILD_SET_LENGTH, CITY_HIT_COLOR, NOWALK_BUILDING_TYPE,
       CityBuildingOffset, UvOffset1, UvOffset2, UvOffset3, UvOffset4, UvOffset5, UIGrayUV1,
       Color32White, Color32Black, Color32Gray, halfOne, UIParticleMaskOffset, UIBigBgImageSize,
       ArmPathRange, fogCenterOffset, EffectPointName, PrefabPostfix, ResQualityPostfix_Low,
       LodQuality_Lod2, InvalidatePosition, WaterSpwanDelayDelta, MapUpdateViewDelayDelta,
       StaticVTTerrainHeight, WholeWorldTerrainHeight, MapTreeManagerDefaultPreloadCount_Max,
       MapTreeManagerDefaultPreloadCount_Min, OriginBaseMapIds, LodMapTex2DArrayDic,
       MAX_SKILL_EFFECT_AUDIO_COUNT, MAX_AUDIO_SOURCE_LIFE_TIME, MAX_AUDIO_CLIP_LEFT_TIME,
       MAX_EFFECT_LIFE_TIME, MAX_CONNETCT_TIME, MAX_TREEACTOR_LIFE_TIME, MAX_FOG_LIFE_TIME,
       CAMERA_FOLLOWSPEED, MAX_SCREEN_RATIO, U_DYNAMIC_SHADOW_LAYERMASK, U_STATICK_SHADOW_LAYERMASK,
       DYNAMIC_SHADOW_LAYERMASK, STATICK_SHADOW_LAYERMASK, DEFALUT_SHADOW_LAYERMASK,
       CAST_SHADOW_OFF_LAYERMASK))
};

}  // namespace client
