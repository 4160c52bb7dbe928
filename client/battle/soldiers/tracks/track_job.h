#pragma once
#include <vector>

#include "client/assets/held_asset.h"
#include "client/battle/soldiers/tracks/track_type.h"
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(JobRunType, Prim, LogicJob)

// All footprints of one kind. They fade together on the worker threads, and one draw
// call shows them. The faded ones are removed every few seconds. A kind without a
// material takes no footprints.
class TrackJob : public Object {
 public:
  static constexpr float CheckDelay = 5;  // seconds between two looks for faded footprints
  static constexpr int MostFootprints = 1023;

  explicit TrackJob(TrackType type);
  void Made() override;

  // Leaves a footprint, unless there are too many.
  void Spwan(engine::Vec3 position, engine::Quat rotation);
  void Tick(float deltaTime);
  void DoPrime(float deltaTime);  // does nothing; the rules replace it when they choose `Prim`
  void DoJobs(float deltaTime);
  void Update();
  void Draw();
  void Clear();
  void Destroy();

  float Delay() const;  // seconds in which a footprint fades

  const TrackType TrackT;
  static inline JobRunType JobRType = JobRunType::LogicJob;
  static inline float GlobalScale = 1;  // the armies' scale, which footprints don't follow
  BOOST_DESCRIBE_CLASS(TrackJob, (Object),
                       (CheckDelay, MostFootprints, TrackT, JobRType, GlobalScale), (), ())

 private:
  bool OnMaterialLoaded(Ref<engine::Entity> loaded);
  void Sweep();

  bool takesNone_ = false;
  float delay_ = 1, scale_ = 1;
  HeldAsset asset_;
  Ref<engine::Material> footMat_;  // the footprints' material; none until it is loaded
  Ref<engine::Mesh> footPrintMesh_;
  const Ref<engine::PropertyBlock> matBlock_ = New<engine::PropertyBlock>();
  float lastCheckTime_ = 0;

  // The place of each footprint, its age in seconds, and how much of it is still seen.
  std::vector<engine::Mat4> places_;
  std::vector<float> ages_, alphas_;
};

}  // namespace client
