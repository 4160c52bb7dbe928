#pragma once
#include <tuple>
#include <vector>

#include "client/core/lua/value.h"
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/math/math.h"

namespace engine {
class Camera;
class Mesh;
class SceneObject;
class Template;
class Transform;
}  // namespace engine

namespace client {

struct ViewPort;

// Shared rules of space: how positions, tiles, blocks and cells convert into each other, and the
// geometry that goes with them. The world lies on the x-z plane, y is height; a 2D position is a
// point's x and z. Beside them stand the small helpers that the rules and all subsystems share.
class GameUtility {
 public:
  // Logic tiles, numbered row by row from the world's origin (game_utility_tiles.cpp).
  static int GetTileId(int worldIdx, int worldIdy);
  static int GetLocalDataTileId(int localDataIdx, int localDataIdy);
  static int GetTileId(engine::Vec3 pos);
  static int GetTileId(engine::Vec2 pos);
  // `logicSize` is the side of the grid's cells.
  static int GetTileId(engine::Vec2 pos, int logicSize);
  // Appends the square of tiles around a tile. It spans 2n + 1 rows but 2n columns, and is empty
  // for a radius below one tile.
  static void GetTileIds(int tileId, float radius, std::vector<int>& tileIds);
  // The lower corner of a tile in the world.
  static engine::Vec2 GetTileWorldPos(int tileId);
  static engine::Vec2 GetTileWorldPos(int tileId, int logicSize);

  // Map blocks, numbered row by row like the tiles (game_utility_maps.cpp).
  static int CalMapId(engine::Vec2 point);
  static int CalMapId(float x, float y);
  static int ConvertWorldPosToMapId(engine::Vec2 worldPos);
  static int CalTileIdToMapId(int tileId);
  // The map blocks below the square of tiles that `GetTileIds` gives, each once.
  static std::vector<int> CalTileIdToMapIds(int tileId, float radius);
  // The map blocks at the corners of the view: lower left, upper right, upper left, lower right.
  static void CalRectOverLapMapIds(ViewPort viewPort, Out<int> lbId, Out<int> rtId, Out<int> ltId,
                                   Out<int> rbId);
  static std::vector<int> CalRectOverLapMapIds(engine::Rect rect);
  // Convert between a tile of the world and its column and row within a map block.
  static int GetMapWorldTileId(int mapId, int localIdx, int localIdy);
  static engine::Vec2i WorldTileIdToLocalTile(int mapId, int worldTile);
  static engine::Vec2 GetMapOrigin2D(int mapNum);
  static engine::Vec3 GetMapOrigin(int mapNum);
  static engine::Vec2 GetMapCenter2D(int mapNum);
  static engine::Vec3 GetMapCenter(int mapNum);
  static engine::Rect GetMapRect(int mapNum);
  static engine::Vec3 ConvertMapLocalPosToWorldPos(int mapId, engine::Vec3 localPos);
  // A map block's place in its group of two by two: 0 or 1, plus the map's number of columns in the
  // upper row.
  static int GetMapRelativeMap(int mapId);

  // Cells of the territory grid: x in the upper 16 bits of a key, z in the lower.
  static int TerritoryPosToKey(int x, int z);
  static std::tuple<uint16_t, uint16_t> TerritoryKeyToPos(int key);

  // The ground point under the centre of the screen, at height 0. It is remembered: camera
  // controllers update it when they move the camera (game_utility_screen.cpp).
  static engine::Vec3 ScreenCenterToTerrainPos();
  static void ScreenCenterToTerrainPos(engine::Vec3 pos);
  static void UpdateScreenCenterToTerrainPos(const Ref<engine::Camera>& cam);
  static void ResetScreenCenterToTerrainPos();  // the next read works out the ground point anew

  // Convert between the screen, in pixels, and the world (game_utility_screen.cpp).
  // The ground at a point of the screen; the zero vector when there is none.
  static engine::Vec3 ConvertScreenToTerrianPos(const Ref<engine::Camera>& Cam,
                                                engine::Vec2 screenPos);
  static engine::Vec2 ConvertWorldPosToScreenPos(const Ref<engine::Camera>& Cam,
                                                 engine::Vec3 worldPos);
  static engine::Vec3 GetScreenRandomWorldPostion(const Ref<engine::Camera>& camera,
                                                  float distance);
  // Finds the first object under a screen point. Without a hit both results stay as they are. With
  // `checkHitY` only hits above height 0 count.
  static bool RayLineToScreen(const Ref<engine::Camera>& Cam, engine::Vec2 screenPos,
                              Ref<engine::SceneObject>& castGo, engine::Vec3& point, bool checkHitY,
                              int layerMask);
  // Finds all objects under a screen point, in no order of distance. An object that doesn't count
  // leaves its place in the list empty.
  static bool RayLineToScreenArrar(const Ref<engine::Camera>& Cam, engine::Vec2 tapPos,
                                   std::vector<Ref<engine::SceneObject>>& castGo, bool checkHitY,
                                   int layerMask);
  static bool RayLineToScreenArrar(const Ref<engine::Camera>& Cam, engine::Vec2 tapPos,
                                   std::vector<Ref<engine::SceneObject>>& castGo,
                                   std::vector<engine::Vec3>& points, int layerMask);

  // Convert between tiles, the server's positions and the world (game_utility_positions.cpp).
  static engine::Vec3 ConvertLogicPosToWorldPosCenter(engine::Vec2 logicIdx);
  static engine::Vec3 ConvertPosToTerrianPos(engine::Vec3 pos);
  static engine::Vec3 ConvertServerToClientWorldPos(engine::Vec2 pos);
  static engine::Vec3 ConvertServerToTerrianPos(engine::Vec2 pos);
  static engine::Vec2 ConverWorldToServerPos(engine::Vec3 pos);

  // The city's building grid of 55 x 55 cells (game_utility_city.cpp). A cell has an index, a build
  // position (column and row), a city cell position, which counts from the corner of the city's
  // ground, and a city position, the same in world units.
  static engine::Vec2i ConverBuildIndexToBuildPos(int index);
  // The index of a cell, or -1 outside the square that the player may build on.
  static int ConvertBuildPosToBuildIndex(engine::Vec2 buildPos);
  static engine::Vec2 ConvertBuildPosToCityPos(engine::Vec2 buildPos);
  static engine::Vec2 ConvertBuildPosToCityPosition(engine::Vec2 buildPos);
  static engine::Vec2 ConvertCityPositionToBuildPos(engine::Vec2 cityPosition);
  static engine::Vec2 ConvertBuildIndexToCityPos(int buildIndex);
  static engine::Vec2 ConvertBuildIndexToCityPosition(int index);
  static int ConvertCityPositionToBuildIndex(engine::Vec2 cityPos);
  // Moves a place in the city to the nearest corner of a cell.
  static engine::Vec2 FormatGridCityPosition(engine::Vec2 cityPosition);
  // Whether a cell of a diamond-shaped grid is drawn.
  static bool checkShowQuad(int gridWidth, int totalIngoreWidth, int maxLimit, int x, int y);

  // Points on curves (game_utility_curves.cpp). Their t is not kept within 0..1, as that of Bezier
  // is.
  static std::vector<engine::Vec3> GetBeizerList(engine::Vec3 startPoint, engine::Vec3 controlPoint,
                                                 engine::Vec3 endPoint, int segmentNum);
  // A point on a quadratic curve, despite the function's name.
  static engine::Vec3 CalculateCubicBezierPoint(float t, engine::Vec3 p0, engine::Vec3 p1,
                                                engine::Vec3 p2);
  // Points on a cubic curve. The tangents are its inner control points, as positions.
  static std::vector<engine::Vec2> BezierCurve(engine::Vec2 startPosition, engine::Vec2 endPosition,
                                               engine::Vec2 startTangent, engine::Vec2 endTangent,
                                               int count);

  // Boxes, rectangles and lines (game_utility_geometry.cpp).
  // Whether two boxes overlap by more than 0.01 on x and on z.
  static bool IsBoundsIntersect(engine::Box bound1, engine::Box bound2);
  // Whether two rectangles on the ground, each given by two corners, overlap or touch.
  static bool IsBoundsIntersectXZ(engine::Vec3 bound1Minxz, engine::Vec3 bound1Maxxz,
                                  engine::Vec3 bound2Minxz, engine::Vec3 bound2Maxxz);
  // A point on an edge lies in the rectangle, too.
  static bool IsPosInRect(engine::Rect rect, engine::Vec2 pos);
  // Rectangles that only touch don't intersect.
  static bool IsRectIntersect(engine::Rect rect1, engine::Rect rect2);
  // The rectangle of a user-interface element in the space of another one; all zero for other
  // objects.
  static engine::Rect CalculateRelativeRect(const Ref<engine::Transform>& root,
                                            const Ref<engine::Transform>& child);
  // Where a line crosses the sides of a box, seen along z: the crossing farthest from the line's
  // start, or the start itself.
  static engine::Vec3 GetRectLinePos(engine::Box rect, engine::Vec3 lineAStart,
                                     engine::Vec3 lineAEnd);
  // Where two lines cross, seen along z; the zero vector when they don't.
  static engine::Vec3 GetIntersection(engine::Vec3 lineAStart, engine::Vec3 lineAEnd,
                                      engine::Vec3 lineBStart, engine::Vec3 lineBEnd);
  // Whether a point lies in the rectangle that has the line as its diagonal.
  static bool IsInsideLine(engine::Vec3 start, engine::Vec3 end, float x, float y);

  // Vectors and angles in degrees (game_utility_geometry.cpp).
  static float Cross(engine::Vec2 a, engine::Vec2 b);
  static float SqrDistance(engine::Vec3 a, engine::Vec3 b);
  static engine::Vec3 Vector3Max(engine::Vec3 a, engine::Vec3 b);
  static engine::Vec3 Vector3Min(engine::Vec3 a, engine::Vec3 b);
  // The angle from one direction to another: positive clockwise, in 3D as seen from above.
  static float CalcVectorAngle(engine::Vec3 dir1, engine::Vec3 dir2);
  static float CalcVector2Angle(engine::Vec2 from, engine::Vec2 to);
  // The horizontal field of view for a vertical one.
  static float ConvertHorizonFov(float fov, float aspect);

  // Sizes of models, and small meshes (game_utility_meshes.cpp).
  // The size of a box around all renderers of an object.
  static engine::Vec3 CalBounds(const Ref<engine::SceneObject>& go);
  // The size of a box around all vertices of a template and the world's origin, where templates are
  // measured.
  static engine::Vec3 GetPrefabSize(const Ref<engine::SceneObject>& go);
  // A square that lies on the ground. It has normals and tangents only if asked for.
  static Ref<engine::Mesh> CreateQuadeMesh(float scale, bool isNeedNT);
  // An upright grid whose cells are as large as those of the city.
  static Ref<engine::Mesh> CreateNormalGrid(int xWidth, int yWidth);

  // Scene objects: empty ones, copies, and trees moved between layers (game_utility_objects.cpp).
  static Ref<engine::Transform> InstanceNodeObject(const Ref<engine::Transform>& parent,
                                                   const std::string& name);
  static Ref<engine::Transform> InstanceNodeObject(const Ref<engine::SceneObject>& go,
                                                   const Ref<engine::Transform>& parent,
                                                   const std::string& name);
  // Makes a copy of a loaded template below an object.
  static Ref<engine::Transform> InstanceNodeObject(const Ref<engine::Template>& go,
                                                   const Ref<engine::Transform>& parent,
                                                   const std::string& name);
  static Ref<engine::SceneObject> CreatePrimitiveLocalObj(const std::string& name,
                                                          const Ref<engine::Transform>& root);
  static void DestroryAllChild(const Ref<engine::Transform>& root);
  static void SetAllLayer(const Ref<engine::SceneObject>& root, int layer);
  // Shows or hides a tree of objects by its layer. A tree that shows again is on layer 0, whatever
  // layers it had.
  static void SetVisible(const Ref<engine::SceneObject>& go, bool visible);

  // Recorded battles, whose bytes only the rules understand (game_utility_records.cpp).
  static std::optional<Bytes> ReadBattleRecord(const std::string& fileName);
  static std::optional<Bytes> ReadGuideBattleRecord(const std::string& fileName);
  static void SaveBattleRecord(const std::string& fileName, const Bytes& bytes);
  // Empties a folder of that name. A file of that name stays.
  static void DeleBattleRecord(const std::string& fileName);
  static void ClearAllBattleRecord();

  // The application: other subsystems' switches, assets, texts for the rules, and the way back to
  // the first scene (game_utility_application.cpp).
  static void ControlAddtiveSceneCamera(bool visible);
  static void SetShadowProxyEnable(bool enable);
  static void UpdateProxyShadow();
  static void UseHighFrameRate(bool enable, bool isForce);
  static bool CheckAssetExist(const std::string& assetName, const std::string& postfix);
  static bool CheckAssetPathExist(const std::string& assetPath);
  static int GetGameResQuality();
  static bool IsLoadAbModel();
  static void ClearCacheAb();
  // Texts for the rules: lengths and places count 16-bit units.
  static int GetStringLength(const std::string& value);
  static std::string GetSubString(const std::string& content, int startIndex, int length);
  static bool IsLetterOrDigit(const std::string& str);
  // Waits until no asset is being loaded, then ends the game and opens the first scene.
  static void BackGameToLogin();
  static engine::Routine WaitAllAssetDone();
  static void DestroyAll();
  static void FixGameToLogin();  // as `BackGameToLogin`, but clears downloaded bundles, too
  static void ChangeSceneManager(int sceneType);  // empty until the rules replace this method
  static float GetScreenBrightness();
  static void SetScreenBrightness(float brightness);

 private:
  static inline engine::Vec3 screenCenterToTerrainPos_;
};

// A box around all that the object and its children draw.
engine::Box ModelBounds(const Ref<engine::SceneObject>& go);

}  // namespace client
