// What any place may need: the login, menus, a level, the world.
#include "tests/heard_sounds.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

class PlacesTest : public PlayTest {
 protected:
  // Assets that a place asks for, and that don't exist here.
  std::string missing() {
    // Drops sounds from before, so that what is taken at the end belongs to this place.
    heard.take();
    // The names are global in Lua because the second script reads them twenty frames later. Queued
    // work marks itself in came when it runs.
    Run(R"(
      came = {}
      local function Come(what) return function() came[what] = true end end
      Client.ActionSequenceManager.Instance:AppendAction(Client.ActionSeqEnum.HUDComponent, 1, Come("queued work"))
      Client.Vorn.Anim.AnimQueueManager.Instance:AddDeferAction(1, Come("people's work"))
      effect = Client.EffectMngr.Instance:SpawnEffectActor("models/effects/blow")
      effect:Enable()
      march = Client.EffectAudioManager.Instance:SpwanPersistentEffectAudio(
        Client.AudioGroup.March, "audio/march", 0, nil, true)
    )");
    frames(20);
    // The effect has no Root until its model is there, so that is checked first. What didn't
    // happen is returned by name, which makes a failed comparison readable.
    Run(R"(
      came.effect = effect.Root ~= nil and effect.Root:child(0):object():active()
      missing = ""
      for _, what in ipairs { "queued work", "people's work", "effect" } do
        if not came[what] then missing = missing .. what .. "; " end
      end
    )");
    std::vector<std::string> sounds = heard.take();
    // Exactly one sound has to have begun. A second one, or one that ended already, counts as
    // missing too.
    bool marches = sounds.size() == 1 && sounds[0].starts_with("+ march");
    return Global<std::string>("missing") + (marches ? "" : "sound; ");
  }
  // The sounds of a place that was left.
  size_t ended() { return heard.take().size(); }

  HeardSounds heard;
};

TEST_F(PlacesTest, EffectsSoundsAndQueuedWorkNeedNoWorldAndStayInTheirPlace) {
  EXPECT_EQ(missing(), "") << "at the login";
  exploreWorld();
  visitsWorld();
  frame();
  // The march that began at the login is the one sound that ends here.
  EXPECT_EQ(ended(), 1u) << "as the world begins";
  enterWorld();
  EXPECT_EQ(missing(), "") << "in the world";
  leaveWorld();
  frame();
  // Again a single sound: the march from inside the world, as the earlier one ended before.
  EXPECT_EQ(ended(), 1u) << "with the world";
  EXPECT_EQ(missing(), "") << "in a menu";
}

TEST_F(PlacesTest, TheBlurredPictureOfACameraGoesWithItsLastPanelAlsoBeforeTheWorld) {
  Ref<CameraManager> cameras = CameraManager::Instance();
  cameras->LoadCamera(CamEnum::BIGWORLD);
  // One panel asks for the picture and gives it back, so nobody needs it any more.
  cameras->CacheCameraCapture(engine::RenderTexture::temporary({64, 64}, 0));
  cameras->ReleaseCameraCapture();
  frames(20);
  EXPECT_FALSE(cameras->GetCurCameraCapture());
}

}  // namespace
}  // namespace client
