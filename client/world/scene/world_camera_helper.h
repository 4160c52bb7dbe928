#pragma once
#include "client/world/scene/preview_camera_helper.h"
#include "client/world/scene/world_camera_controller.h"
#include "engine/scene/physics.h"

namespace client {

// The camera mode of the world map. Around the view it keeps three areas, each with a margin, so
// that small moves change nothing: what streams in, what casts still shadows, and whose objects the
// server is asked for (special event UpdateMapInfo).
class WorldCameraHelper : public PreviewCameraHelper {
 public:
  WorldCameraHelper();

  void LoadCamera() override;
  void Tick(float deltaTime) override;
  void Exit() override;
  void Destory() override;
  void LookAgain() override;
  bool UpdateCameraViewArea() override;
  void CalCameraViewArea() override;
  void OnDelayCameraViewChanged() override;
  void MoveBigWorldCamera(engine::Vec3 worldPos, bool isInstance, bool isUseDefaultHeight) override;
  void SetCameraVisible(bool visible) override;

  // The request goes out when the finger rests, once an interval at most.
  void RequestUpdateView() override;
  void PreivewAoiView(engine::Vec2 center);  // asks at once, for a place where the camera will be
  UpdateViewData ConvertToAoiMsg(const ViewPort& viewPort, float Height) const;
  // The server knows layers of camera heights.
  int GetServerLayerByHeight(float height) const;
  // Whether this height asks the server for another layer than the last one did.
  bool IsOverServerLayer(float height);
  bool IsBeyoundServerMaxLayer() const;  // whether the camera is in the topmost layer

  // What the controller tells on the event bus.
  void OnDiveLod(const Ref<IMessage>& message);
  void OnCamLongMoving(const Ref<IMessage>& message);

  // Sizes of the areas, as multiples of the view's, and how much of their margin the
  // view may use up.
  float ViewScale = 2, LodScale = 3, DefShadowScale = 2;
  float AOIFireScale = 0.5f, PreviewFireScale = 0.5f;
  engine::Vec2 MinAoiSize, MinPreviewSize;
  float MinPreviewWidth = 10;
  BOOST_DESCRIBE_CLASS(WorldCameraHelper, (PreviewCameraHelper),
                       (ViewScale, LodScale, DefShadowScale, AOIFireScale, PreviewFireScale,
                        MinAoiSize, MinPreviewSize, MinPreviewWidth),
                       (), ())

 protected:
  engine::Vec3 PreviewOrigin() override;

 private:
  void LayVirtualTerrain();
  void AdjustPreviewPort();
  bool IsOverViewPort(ViewPort& outer, float scale, float fireScale, engine::Vec2 minSize) const;
  void CheckUpdateAOIViewData(float deltaTime);
  void SendUpdateAoiUpdateView(engine::Vec2 center, engine::Vec2 size, float height,
                               bool isByMaxLayer, bool isPreivew);

  std::vector<float> serverLayers_;  // ascending camera heights between which a layer lies
  int lastServerLayer_ = -1;
  bool beyondServerMaxLayer_ = false;
  UpdateViewData request_{{}, {}, 0, true};  // request to the server, until it is sent
  float sinceRequest_ = 0, requestInterval_ = 0.1f;
  float zoomOutScale_ = 1;
  float cameraCtrlHeight_ = 60;  // above this height the areas around the view follow late
  Weak<engine::SceneObject> virtualTerrain_;  // invisible ground for rays
};

}  // namespace client
