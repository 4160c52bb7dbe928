/*
 * Drives the particle batching with rows of two-particle chimneys and checks where smoke ends up
 * and who draws it. The fixture starts the manager on a Lua configuration and ends it again. A
 * test registers emitters under a key and moves on with tick(). It then asks shown(), which reads
 * the batch systems back in world space, and drawsItself(), which tells whether a chimney's own
 * renderer still runs. Changes that need more than one tick to arrive are checked through
 * becomes(). The last two tests try a batch group and the debug tools directly.
 */
#include "client/presentation/effects/particle_batch_manager.h"
#include "client/presentation/effects/particle_debug_tools.h"
#include "engine/frame/debug.h"
#include "tests/scene/camera_fixture.h"

namespace client {
namespace {

using engine::Emitter;
using engine::ParticleRenderer;
using engine::SceneObject;
using testing::ElementsAre;
using Mode = ParticleRenderer::Mode;

// Chimneys below a camera that is low enough.
class ParticleBatchTest : public CameraTest {
 protected:
  ParticleBatchTest() {
    engine::Layers::setName(9, "InVisableLayer");
    // The tests put the camera at heights 50 and 61, one on either side of this limit of 60.
    LuaManager::Instance()->LoadString(
        "Config.GetBigWorldCityHeight = 60 Config.IsParticleBatchAvailable = true");
    engine.finishAll = true;
    batches->Start();
  }
  ~ParticleBatchTest() override { batches->End(); }

  // Two steady particles, a unit above each chimney.
  Ref<Emitter> chimney(float x, Mode mode = Mode::Billboard) {
    auto object = engine::createObject("Chimney");
    object->transform()->setPosition({x, 0, 500});
    object->add<ParticleRenderer>()->mode = mode;
    auto smoke = object->add<Emitter>();
    // At rate 0 no particles join the two written below, so a batched chimney appears in shown()
    // exactly twice.
    smoke->rate = 0;
    smoke->most = 4;
    engine::Particle particle;
    particle.position = {0, 1, 0};
    particle.lifetime = 1000;
    smoke->write({particle, particle}, 2);
    return smoke;
  }
  std::vector<Ref<Emitter>> row(int count) {
    std::vector<Ref<Emitter>> chimneys;
    for (int i = 0; i < count; ++i) {
      // A row of three stands at x 499, 500 and 501, so a rounded x in shown() names its chimney.
      chimneys.push_back(chimney(499.0f + i));
      batches->RegisterParticle("smoke", chimneys.back());
    }
    return chimneys;
  }
  static std::vector<Ref<SceneObject>> systems() {
    return engine::findObject("ParticleBatchRoot")->children();
  }
  // Where the batch system shows particles, along the row.
  static std::vector<int> shown() {
    std::vector<int> places;
    for (const Ref<SceneObject>& system : systems()) {
      // A system that sleeps, or whose renderer has stopped, may still hold particles; counting
      // them would report smoke that nobody sees.
      if (!system->active() || !system->get<ParticleRenderer>()->running()) continue;
      std::vector<engine::Particle> particles(100);
      int count = system->get<Emitter>()->read(particles);
      // Places are kept in the order of the particles, so the expected lists also fix the order of
      // the chimneys within a batch.
      for (int i = 0; i < count; ++i) {
        // The system's own matrix takes the particles to the world, so the places hold wherever
        // the batch object stands. Chimneys stand at height 0 with particles at 1, hence the check
        // of y.
        Vec3 place =
            engine::transformPoint(system->transform()->localToWorld(), particles[i].position);
        EXPECT_NEAR(place.y, 1, 1e-3f);
        places.push_back(static_cast<int>(std::lround(place.x)));
      }
    }
    return places;
  }
  void tick() {
    // The manager ticks after the frame, so shown() and drawsItself() see what this Tick has just
    // switched.
    frame(0);
    batches->Tick(0);
  }
  // Whether the chimneys' smoke comes to stand at these places. It shows a frame after it was
  // collected.
  bool becomes(const std::vector<int>& places) {
    for (int i = 0; i < 3; ++i) tick();
    return shown() == places;
  }
  static bool drawsItself(const Ref<Emitter>& smoke) {
    return smoke->object()->get<ParticleRenderer>()->running();
  }

  Ref<ParticleBatchManager> batches = ParticleBatchManager::Instance();
};

TEST_F(ParticleBatchTest, TheSmokeOfManyChimneysIsDrawnAtOnceUntilTheCameraClimbs) {
  // One chimney gets no batch system and keeps its own renderer. With three, the batch takes over
  // within a single tick.
  Ref<Emitter> first = row(1)[0];
  tick();
  EXPECT_TRUE(systems().empty());
  EXPECT_TRUE(drawsItself(first));
  Ref<Emitter> second = chimney(501), third = chimney(502);
  engine::createObject("Pot", second->object());
  batches->RegisterParticle("smoke", second);
  batches->RegisterParticle("smoke", third);
  tick();
  // Each chimney smokes while the batch takes over.
  EXPECT_THAT(shown(), ElementsAre(499, 499, 501, 501, 502, 502));
  EXPECT_EQ(systems().size(), 1u);
  // The pot below a chimney isn't copied into the batch.
  EXPECT_TRUE(systems()[0]->children().empty());
  EXPECT_FALSE(drawsItself(first));
  third->object()->setLayer(9);  // this layer is seen by no camera
  EXPECT_TRUE(becomes({499, 499, 501, 501}));

  // Above the limit the chimneys draw themselves again and the batch shows nothing. Back at 50 one
  // tick is enough to restore it, still without the third chimney on its hidden layer.
  camera->transform()->setPosition({500, 61, 450});
  tick();
  EXPECT_TRUE(drawsItself(first));
  EXPECT_TRUE(shown().empty());
  camera->transform()->setPosition({500, 50, 450});
  tick();
  EXPECT_THAT(shown(), ElementsAre(499, 499, 501, 501));
  EXPECT_FALSE(drawsItself(first));
}

TEST_F(ParticleBatchTest, SystemsWithLessThanNoRoomShowNothing) {
  // It takes two systems, since one alone would not be batched. Both get their particles while
  // most is still 4 and only then drop to -1.
  for (float x : {499.0f, 501.0f}) {
    Ref<Emitter> odd = chimney(x);
    odd->most = -1;
    batches->RegisterParticle("smoke", odd);
  }
  EXPECT_TRUE(becomes({}));
}

TEST_F(ParticleBatchTest, ALoneChimneyIsSeenWhateverTheCameraDoes) {
  Ref<Emitter> lone = row(1)[0];
  // The way back down matters too: when batching is allowed again, a chimney without partners must
  // not lose its renderer.
  for (float height : {50.0f, 61.0f, 50.0f}) {
    camera->transform()->setPosition({500, height, 450});
    tick();
    EXPECT_TRUE(drawsItself(lone));
  }
}

TEST_F(ParticleBatchTest, OnlyLikeSystemsAreDrawnTogether) {
  std::vector<Ref<Emitter>> two = row(2);
  struct Case {
    const char* name;
    std::function<void(Emitter&, ParticleRenderer&)> change;
    bool isRefused;
  } cases[] = {
      {"ends", [](Emitter& ps, auto&) { ps.loop = false; }, true},
      {"space", [](Emitter& ps, auto&) { ps.space = Emitter::Space::Custom; }, true},
      {"meshes", [](auto&, ParticleRenderer& psr) { psr.mode = Mode::Mesh; }, true},
      {"count", [](Emitter& ps, auto&) { ps.most = 5; }, false},
      {"mode", [](auto&, ParticleRenderer& psr) { psr.mode = Mode::Horizontal; }, false},
  };
  for (const Case& one : cases) {
    Ref<Emitter> other = chimney(505);
    one.change(*other, *other->object()->get<ParticleRenderer>());
    // A refused system gets -1 from the registration. One with room for 5 instead of 4, or with
    // another mode, is accepted under the same key but still isn't drawn with the two.
    EXPECT_EQ(batches->RegisterParticle("smoke", other) == -1, one.isRefused) << one.name;
    EXPECT_TRUE(becomes({499, 499, 500, 500})) << one.name;
    EXPECT_TRUE(drawsItself(other)) << one.name;
  }
  // First the scale differs alone (2, no turn), then the turn alone (90 degrees, scale 1). Either
  // parts the pair, and both chimneys draw themselves.
  for (const auto& [turn, scale] : {std::pair{0.f, 2.f}, {90.f, 1.f}}) {
    two[1]->transform()->setLocalScale(engine::Vec3::one * scale);
    two[1]->transform()->setEulerAngles({0, turn, 0});
    tick();
    EXPECT_TRUE(drawsItself(two[0])) << turn;
    EXPECT_TRUE(drawsItself(two[1])) << turn;
  }
}

TEST_F(ParticleBatchTest, ChimneysGoOneByOneAndTheLastIsAsItWas) {
  std::vector<Ref<Emitter>> three = row(3);
  batches->UnRegisterParticle("smoke", three[0]);
  // Set while the chimney is out of the batch, so that the last check can tell its own setting
  // from a default.
  three[0]->culling = Emitter::Culling::Pause;
  batches->RegisterParticle("smoke", three[0]);  // the first chimney comes back as the last one
  // The second registration must add nothing: 499 is expected twice below, not four times.
  batches->RegisterParticle("smoke", three[0]);
  EXPECT_TRUE(becomes({500, 500, 501, 501, 499, 499}));
  batches->UnRegisterParticle("smoke", three[2]);  // the batch stood at this chimney, as the first
  EXPECT_TRUE(drawsItself(three[2]));
  EXPECT_TRUE(becomes({500, 500, 499, 499}));
  // This chimney is destroyed without being unregistered. The manager has to notice by itself that
  // one member is left and give up the batch system.
  engine::destroyNow(three[1]->object());
  tick();
  tick();
  EXPECT_TRUE(systems().empty());
  EXPECT_TRUE(drawsItself(three[0]));
  EXPECT_EQ(three[0]->culling, Emitter::Culling::Pause);
}

TEST_F(ParticleBatchTest, ABatchMayGoWhileItsParticlesAreOnTheirWay) {
  engine.finishAll = false;
  for (int round = 0; round < 20; ++round) {
    std::vector<Ref<Emitter>> two = row(2);
    EXPECT_TRUE(becomes({499, 499, 500, 500})) << round;
    // Even rounds unregister one chimney before both are destroyed, odd rounds destroy both while
    // they are registered. The key is used again in the next round, so anything left behind would
    // show there.
    if (round % 2 == 0) batches->UnRegisterParticle("smoke", two[0]);
    for (const Ref<Emitter>& smoke : two) engine::destroyNow(smoke->object());
    EXPECT_TRUE(becomes({})) << round;
  }
}

TEST_F(ParticleBatchTest, TheBatchStandsWhereTheCameraLooks) {
  std::vector<Ref<Emitter>> two = row(2);
  ASSERT_TRUE(becomes({499, 499, 500, 500}));
  // The batch may stand at either chimney, so the test moves whichever was chosen.
  float before = systems()[0]->transform()->position().x;
  two[before == 499 ? 0 : 1]->transform()->setPosition({100, 0, 500});
  // The batch stands out of sight, with the chimney that it follows.
  systems()[0]->transform()->setPosition({100, 0, 500});
  // With before at 499 the expected places become 100, 100, 500, 500; with 500 they become 499,
  // 499, 100, 100.
  std::vector<int> places{499, 499, 500, 500};
  (before == 499 ? places[0] : places[2]) = (before == 499 ? places[1] : places[3]) = 100;
  EXPECT_TRUE(becomes(places));
  // The places alone would be right from the far spot too. This checks that the batch object
  // itself went to the chimney still in view.
  EXPECT_GT(systems()[0]->transform()->position().x, 400);
}

TEST_F(ParticleBatchTest, TwoMoreMembersReachOverTheWholeWorld) {
  row(2);
  tick();
  Ref<Emitter> leftBottom, rightTop;
  auto group = New<BatchPSData>();
  // An empty group yields no bounds, and the references stay null.
  group->AppendBoundPs(leftBottom, rightTop);
  EXPECT_FALSE(leftBottom);
  for (float x : {1.0f, 2.0f}) {
    Ref<Emitter> ps = chimney(x);
    group->AppendPs(ps, ps->object()->get<ParticleRenderer>());
    group->BatchPs = ps;
  }
  // Two emitters at opposite corners, 0 and 1000, join the two members, which makes the four
  // counted below.
  group->AppendBoundPs(leftBottom, rightTop);
  EXPECT_EQ(leftBottom->transform()->position(), Vec3());
  EXPECT_EQ(rightTop->transform()->position(), Vec3(1000, 0, 1000));
  EXPECT_EQ(group->PSS.size(), 4u);
}

TEST_F(ParticleBatchTest, DevelopersSeeWhereParticlesAre) {
  // The first stands in the camera's view, the second outside it, so one mark is expected.
  Ref<Emitter> seen = chimney(500), away = chimney(900);
  auto tools = engine::createObject("Tools")->add<ParticleDebugTools>();
  frame();
  EXPECT_TRUE(engine::DebugDisplay::takePictures().empty());
  tools->IsShowDebug = true;
  camera->isMain = true;
  frame();
  auto marks = engine::DebugDisplay::takePictures();
  ASSERT_EQ(marks.size(), 1u);
  EXPECT_EQ(marks[0].place.width, 10);
  Vec3 place = camera->worldToScreen({500, 0, 500});
  EXPECT_NEAR(marks[0].place.center().x, place.x, 0.1f);

  // Raising the flag leaves the visible object awake. It sleeps on the frame after the flag falls
  // again, while the object out of view isn't touched.
  tools->IsCloseAll = true;
  frame();
  EXPECT_TRUE(seen->object()->active());
  tools->IsCloseAll = false;
  frame();
  EXPECT_FALSE(seen->object()->active());
  EXPECT_TRUE(away->object()->active());
}

}  // namespace
}  // namespace client
