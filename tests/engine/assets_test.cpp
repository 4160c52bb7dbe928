/*
 * Checks the way from stored bytes to live assets: bundles packed in memory, loose folders and
 * builtin resources, and the records, templates and scenes read from them. Most tests write or
 * pack small JSON files, load them by name and compare the objects, building and waking trees
 * where components are involved. Loose folders get the strictest checks, since what is wrong in
 * them must be reported with file and field. Errors are announced with expectError before the call
 * that causes them. Later tests cover loading between frames or on workers, and what unloading
 * does to those who still hold an asset.
 */
#include "engine/assets/assets.h"

#include <gmock/gmock.h>
#include <zlib.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/template.h"
#include "engine/device/device.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "tests/engine_fixture.h"
#include "tests/test_folder.h"

namespace sample {

using namespace engine;
using testing::ElementsAre;

// A record that can refer to itself and to other assets. In JSON those references are names, which
// are looked up on loading.
class Stats : public Record {
 public:
  int power = 1;
  Ref<Stats> next;
  std::vector<Ref<TextAsset>> texts;
  BOOST_DESCRIBE_CLASS(Stats, (Record), (power, next, texts), (), ())
};
REGISTER_TYPE(Stats);

// A record that keeps its letters apart, and stores them as one text.
class Letters : public Record {
 public:
  // Called before the record is written. It is const, so text has to be mutable to be filled here.
  void beforeWrite() const { text = {letters.begin(), letters.end()}; }
  void afterRead() {
    letters = {text.begin(), text.end()};
    // Remembers which thread did the reading, so that a test can see where a large record was
    // handled.
    readOnWorker = !onMainThread();
  }

  std::vector<char> letters;
  mutable std::string text;
  Ref<Stats> stats;
  bool readOnWorker = false;
  // These fields are described but left out of the JSON: the letters travel as text, and the flag
  // says something only about this one object.
  static constexpr std::string_view notStored[] = {"letters", "readOnWorker"};
  BOOST_DESCRIBE_CLASS(Letters, (Record), (letters, text, stats, readOnWorker), (), ())
};
REGISTER_TYPE(Letters);

// A component with each kind of reference: weak ones to parts of its own tree, given as paths, and
// a strong one to an asset, given by name.
class Door : public Component {
 public:
  float speed = 1;
  Weak<Transform> handle;
  Weak<Door> other;
  Ref<Stats> stats;
  // Not described, so it isn't a stored field. It holds the speed seen on waking and shows whether
  // the fields were filled by then.
  float speedAtWake = 0;
  BOOST_DESCRIBE_CLASS(Door, (Component), (speed, handle, other, stats), (), ())

 protected:
  void wake() override { speedAtWake = speed; }
};
REGISTER_TYPE(Door);

}  // namespace sample

namespace studio {

struct Camera : engine::Component {  // the engine has a class of this name, too
  BOOST_DESCRIBE_CLASS(Camera, (engine::Component), (), (), ())
};

}  // namespace studio

namespace sample {

TEST(Types, ASecondClassOfANameIsRefused) {
  // The full names differ, but types are found by their short name, so the second registration has
  // to throw and leave the first in place.
  EXPECT_THROW(engine::detail::registerType<studio::Camera>(), Error);
  EXPECT_EQ(Type::find("Camera")->fullName, "engine.Camera");
}

// Packs pairs of path and text into the bytes of a bundle, so that a test needs no file for it.
Bytes packed(std::vector<std::pair<std::string, std::string>> files) {
  std::vector<Bundle::Source> sources;
  for (auto& [path, text] : files) sources.push_back({path, toBytes(text)});
  return Bundle::pack(sources);
}

// TestFolder comes first among the bases, so the folder is there before the engine starts and goes
// after it.
class Assets : protected TestFolder, public EngineTest {
 protected:
  std::string write(const std::string& name, const Bytes& bytes) {
    std::filesystem::path path = folder + "/" + name;
    std::filesystem::create_directories(path.parent_path());
    // The stream is a temporary, closed at the end of the statement, so the file is complete when
    // its path is returned. Binary mode keeps line ends as they are.
    std::ofstream(path, std::ios::binary) << toText(bytes);
    return path.string();
  }
};

TEST_F(Assets, AreFoundByNameInAnyForm) {
  Ref<Bundle> bundle = Bundle::open(packed({{"UI/Panel.lua", "deep"}, {"panel.txt", "top"}}));
  // Case, the kind of slash, the folder and the ending may each differ or be missing. A bare
  // "Panel" could mean both files, and the one at the top level is found.
  for (const char* name : {"ui/panel.LUA", "UI\\Panel", "Panel.lua"}) {
    ASSERT_TRUE(bundle->load(name)) << name;
    EXPECT_EQ(bundle->load<TextAsset>(name)->text(), "deep");
  }
  EXPECT_EQ(bundle->load<TextAsset>("Panel")->text(), "top");
  EXPECT_EQ(bundle->load("panel")->name(), "panel");
  // An asset of another type counts as not found. Nothing is converted and no error is expected.
  EXPECT_EQ(bundle->load<Template>("panel"), none);
  EXPECT_EQ(bundle->load("other"), none);
  EXPECT_THAT(bundle->names(), ElementsAre("ui/panel.lua", "panel.txt"));
  EXPECT_EQ(bundle->loadAll<TextAsset>().size(), 2u);
  std::vector<Ref<Entity>> live = liveObjects(*Type::find("TextAsset"));
  // Many loads by different names have still made only two objects, one for each file.
  ASSERT_EQ(live.size(), 2u);
  EXPECT_GT(live[0]->memorySize(), sizeof(TextAsset));
}

TEST_F(Assets, WhatIsMisspelledInALooseFileIsNamedOnce) {
  // The text has three misspellings: the field "nmae", the field "sped" and the asset "Wng". As
  // "nmae" isn't read, the object is called after its file, which is why the messages say "gate:
  // ".
  const std::string gate = R"({"class": "Template", "nmae": "Gate", "children": [{"name": "Wing"}],
      "components": [{"class": "Door", "enabled": false, "sped": 3, "handle": "Wing", "stats": "Wng"}]})";
  const std::string stats = R"({"class": "Stats", "pwer": 2})";
  write("loose/gate.asset", toBytes(gate));
  write("loose/stats.asset", toBytes(stats));
  Ref<Bundle> loose = Bundle::openFolder(folder + "/loose");
  engine.expectError("gate.asset: no field is called nmae");
  engine.expectError("gate.asset: gate: no field is called sped");
  engine.expectError("gate.asset: gate: stats is called Wng");
  loose->load<Template>("gate")->build();
  // The second build meets the same mistakes again, but each message was announced only once.
  loose->load<Template>("gate")->build();
  engine.expectError("stats.asset: no field is called pwer");
  loose->load("stats");
  loose->unload(true);

  // The same text in a packed bundle is built without any announced error, as these checks are for
  // loose files only.
  Ref<Bundle> shipped = Bundle::open(packed({{"gate.asset", gate}}));
  shipped->load<Template>("gate")->build();
}

TEST_F(Assets, WhatNobodyCanHaveMeantInALooseFileIsNamedOnce) {
  // The two shaders serve the Material cases below: "plain" lists no keywords, while "waves" lists
  // one, so that a misspelled keyword can be noticed.
  write("loose/plain.asset",
        toBytes(R"({"class": "Shader", "shader": "Plain", "properties": ["_A"]})"));
  write("loose/waves.asset", toBytes(R"({"class": "Shader", "shader": "Waves", "properties": ["_A"],
      "keywords": ["_WAVES"]})"));
  // Each case holds what follows "class": in a file of its own, and a part of the message expected
  // for it. The quoted class name therefore comes first, without an opening brace.
  const struct {
    std::string text, told;
  } cases[] = {
      {R"("Template", "children": [{"enabled": false}])", "no field is called children[0].enabled"},
      {R"("Template", "components": [{"class": "Door", "enabled": "no"}])", "enabled: not true or"},
      {R"("Template", "components": [{"class": "Door", "speed": 1, "speed": 2}])",
       "only the first one counts of two fields called speed"},
      {R"("Template", "transform": {"rect": {"anchorMin": {"x": 1}}})", "anchorMin lies beyond"},
      {R"("Template", "transform": {"rect": {"anchormin": {"x": 0}, "anchorMax": {"x": 0}}})",
       "no field is called transform.rect.anchormin"},
      {R"("Template", "transform": {"rect": {"anchorMax": {"x": 90}}})",
       "anchors and the pivot are parts"},
      {R"("Template", "transform": {"rect": {"size": {"y": -90}}})", "its size is below 0"},
      {R"("Template", "transform": {"position": {"x": 9}, "rect": {}})",
       "counts only within its rect"},
      {R"("Template", "transform": {"rect": {"size": {"x": 0, "y": 0}}}, "components": [{"class": "Graphic"}])",
       "its size is 0"},
      {R"("Template", "components": [{"class": "GridGroup", "cellSize": {"x": 9, "y": 0}}])",
       "cellSize.y: 0 isn't above 0"},
      {R"("Template", "components": [{"class": "Slider", "max": 10, "value": 50}])",
       "its value isn't from its min to its max"},
      {R"("Template", "components": [{"class": "Mesh"}])", "Mesh is no Component"},
      {R"("SceneFile", "objects": [{"transform": {"rect": {}}, "components": [{"class": "Graphic"}]}])",
       "no object above it has a Canvas"},
      {R"("SpriteAtlas", "parts": [{"name": "coin", "rect": {"width": 8}}])",
       "the part coin needs a width and a height"},
      {R"("Mesh", "vertices": [{}], "colors": [{"r": 255, "g": 90}])", "colors[0]: colours go"},
      {R"("Mesh", "vertices": [{}, {}, {}], "triangles": [1, 2, 3])",
       "a triangle has the vertex 3"},
      {R"("Mesh", "vertices": [{}], "triangles": [0, 0])", "each triangle needs three"},
      {R"("Mesh", "vertices": [{}], "uv": [{}, {}])", "need an item for each vertex"},
      {R"("Texture", "width": 8)", "a texture needs a width and a height"},
      {R"("Texture", "width": 8, "height": 8, "wrap": 7)", "wrap: 7 has no meaning"},
      {R"("Template", "components": [{"class": "AudioSource", "volume": 80}])",
       "volume: 80 isn't from 0 to 1"},
      {R"("Template", "components": [{"class": "Emitter", "rate": -1},
          {"class": "ParticleRenderer"}])",
       "rate: -1 isn't 0 or more"},
      {R"("Template", "components": [{"class": "AudioSource", "pitch": 0}])",
       "pitch: 0 isn't above 0"},
      {R"("Template", "components": [{"class": "TextView", "fontSize": 0}])",
       "fontSize: 0 isn't above 0"},
      {R"("Template", "components": [{"class": "BoxCollider", "size": {"x": 0, "z": 0}}])",
       "more than one side of 0"},
      {R"("Template", "components": [{"class": "Door", "speed": "fast"}])", "speed: not a number"},
      {R"("Material", "values": [{"name": "_A", "number": 1}])", "it names no shader"},
      {R"("AudioClip", "length": 0)", "length: 0 isn't above 0"},
      {R"("AnimationClip", "tracks": [{"property": "place.x"}])", "moves the property \"place.x\""},
      {R"("AnimationClip", "tracks": [{"property": "scale.x"}])", "scale.x of \"\" has no keys"},
      {R"("AnimationClip", "tracks": [{"property": "scale.x", "keys": [{"time": 1}]}])",
       "no field is called tracks[0].keys"},
      {R"("AnimationClip", "tracks": [{"property": "scale.x", "curve": {"keys": [{"time": 300}]}}])",
       "lies beyond the clip's length"},
      {R"("AnimationClip", "tracks": [{"property": "scale.x", "curve": {"keys": [{"time": 0}]}},
          {"property": "scale.x", "curve": {"keys": [{"time": 0}]}}])",
       "two tracks move scale.x"},
      {R"("AnimationClip", "tracks": [{"property": "scale.x",
          "curve": {"keys": [{"time": 1}, {"time": 0}]}}])",
       "must follow their times"},
      {R"("AnimatorController", "layers": [{"states": [{"name": "Go"}, {"name": "Go"}]}])",
       "has two states Go"},
      {R"("Material", "shader": "waves", "keywords": ["_WAVSE"])", "has no keyword _WAVSE"},
      {R"("Material", "shader": "plain", "values": [{"name": "_A", "colour": {}}])",
       "no field is called values[0].colour"},
      {R"("Material", "shader": "plain", "values": [{"name": "_A", "number": 1, "color": {}}])",
       "_A has more than one value"},
      // A shader that lists no keywords may have any.
      {R"("Material", "shader": "plain", "keywords": ["_ANY"],
          "values": [{"name": "_A", "number": 1}, {"name": "_A", "number": 2}])",
       "of two values _A the first one is lost"},
  };
  for (size_t i = 0; i < std::size(cases); ++i) {
    // Adds the rest of the JSON and names the file after its index. The first case becomes 0.asset
    // with {"class": "Template", "children": [{"enabled": false}]}.
    write("loose/" + std::to_string(i) + ".asset", toBytes(R"({"class": )" + cases[i].text + "}"));
  }
  Ref<Bundle> loose = Bundle::openFolder(folder + "/loose");
  for (size_t i = 0; i < std::size(cases); ++i) {
    const std::string name = std::to_string(i);
    engine.expectError(cases[i].told);
    // Every file is loaded, and where possible built, twice, but its message is announced once.
    // Building is included so that mistakes told at either step are caught.
    for (int copies = 0; copies < 2; ++copies) {
      Ref<Asset> asset = loose->load(name);
      if (auto tree = refCast<Template>(asset)) tree->build();
      if (auto scene = refCast<SceneFile>(asset)) scene->build();
    }
  }
}

TEST_F(Assets, AValueThatCantBeReadCostsOnlyItself) {
  // Vertex 1 has a text for x and so keeps 0 there, while its y of 5 is still read. The 7 among
  // the uv is no object at all, and the whole list ends up empty and not one item short.
  write("loose/field.asset", toBytes(R"({"class": "Mesh", "uv": [{}, 7],
      "vertices": [{"x": 1}, {"x": "2", "y": 5}]})"));
  write("loose/paper.asset",
        toBytes(R"({"class": "Texture", "width": 8, "height": 4, "wrap": "Rpeat"})"));
  Ref<Bundle> loose = Bundle::openFolder(folder + "/loose");
  engine.expectError("field.asset: vertices[1].x: not a number");
  engine.expectError("field.asset: uv[1]: not an object");
  auto field = loose->load<Mesh>("field");
  ASSERT_TRUE(field);
  EXPECT_THAT(field->vertices, ElementsAre(Vec3{1, 0, 0}, Vec3{0, 5, 0}));
  EXPECT_TRUE(field->uv.empty());
  // The unknown name costs only the wrap mode, and the texture keeps its size.
  engine.expectError("paper.asset: wrap: unknown name Rpeat");
  EXPECT_EQ(loose->load<Texture>("paper")->height, 4);
}

TEST_F(Assets, AnEmitterMayShowItsParticlesInAPanel) {
  // Neither emitter has a ParticleRenderer. The outer one has UiParticles beside it and the inner
  // one only above it, and no error is expected for either.
  write("loose/sparks.asset", toBytes(R"({"class": "Template", "transform": {"rect": {}},
      "components": [{"class": "UiParticles"}, {"class": "Emitter"}],
      "children": [{"components": [{"class": "Emitter"}]}]})"));
  Bundle::openFolder(folder + "/loose")
      ->load<Template>("sparks")
      ->build(createObject("screen")->add<Canvas>()->object());
}

// What a component names the game may change, as a bar that begins empty.
TEST_F(Assets, ABarMayBeginEmpty) {
  // A Graphic of size 0 is normally reported, but the slider names "Fill" as the part it will
  // resize, so that one is let through. The second child is named by no component and sets only
  // its width to 0.
  write("loose/bar.asset", toBytes(R"({"class": "Template", "transform": {"rect": {}},
      "components": [{"class": "Slider", "fill": "Fill"}],
      "children": [{"name": "Fill", "transform": {"rect": {"size": {"x": 0, "y": 0}}},
                    "components": [{"class": "Graphic"}]},
                   {"name": "found by the rules", "transform": {"rect": {"size": {"x": 0}}},
                    "components": [{"class": "Graphic"}]}]})"));
  Bundle::openFolder(folder + "/loose")->load<Template>("bar")->build();
}

TEST_F(Assets, AClipNamesThePartThatItsObjectLacks) {
  // The track's path "sial" doesn't match the child "sail". The clip can't know this by itself, so
  // the mistake shows only once a player on an object uses it.
  write("loose/turn.asset", toBytes(R"({"class": "AnimationClip", "tracks": [
      {"path": "sial", "property": "rotation.z", "curve": {"keys": [{"time": 0}]}}]})"));
  write("loose/mill.asset", toBytes(R"({"class": "Template", "children": [{"name": "sail"}],
      "components": [{"class": "ClipPlayer", "clip": "turn"}]})"));
  Ref<Bundle> loose = Bundle::openFolder(folder + "/loose");
  engine.expectError("turn.asset: mill has no sial to be moved");
  // Two copies are woken, and the message may still come only once.
  for (int copies = 0; copies < 2; ++copies) wakeTree(loose->load<Template>("mill")->build());
}

// The game gives some renderers their mesh, but before somebody looks at them.
TEST_F(Assets, ARendererThatDrawsNothingBeforeACameraIsNamed) {
  write("loose/box.asset", toBytes(R"({"class": "Mesh"})"));
  write("loose/paint.asset", toBytes(R"({"class": "Material"})"));
  // These three have a material but no mesh, and "bare" has a mesh but no material. What happens
  // to each before the first frame decides whether it is reported.
  for (const char* name : {"shown", "filled", "hidden"}) {
    write("loose/" + std::string(name) + ".asset", toBytes(R"({"class": "Template", "components": [
        {"class": "MeshRenderer", "sharedMaterials": ["paint"]}]})"));
  }
  write("loose/bare.asset", toBytes(R"({"class": "Template", "components": [
      {"class": "MeshRenderer", "mesh": "box"}]})"));
  Ref<Bundle> loose = Bundle::openFolder(folder + "/loose");
  createObject("camera")->add<Camera>();
  for (const char* name : {"shown", "filled", "hidden", "bare"}) {
    Ref<SceneObject> object = loose->load<Template>(name)->build();
    object->transform()->setPosition({0, 0, 5});
    wakeTree(object);
    // "filled" gets its mesh from code after waking, and "hidden" is switched off. Both would be
    // reported wrongly if the check ran at loading or waking, not when a camera draws.
    if (object->name() == "filled") object->get<MeshRenderer>()->mesh = loose->load<Mesh>("box");
    if (object->name() == "hidden") object->setActive(false);
  }
  // Only two of the four are announced. The frames have to run after this, since the check belongs
  // to them.
  engine.expectError("shown.asset: shown: nothing is drawn, since it has no mesh");
  engine.expectError("bare.asset: bare: nothing is drawn, since it has no sharedMaterials");
  engine.steps(3, 0.6);
}

TEST_F(Assets, BundlesOpenBehindTheirHeaderAndOnlyWhole) {
  Bytes content = packed({{"a.txt", "text"}, {"b.txt", ""}});
  // The sum covers the bundle's bytes only, not the 27 bytes that the next line puts before them
  // in the file.
  uint32_t sum = crc32_z(0, content.data(), content.size());
  std::string file = write("good", toBytes(std::string(27, 'x') + toText(content)));

  engine.expectError("Can't open the bundle " + file + ": the checksum is another");
  engine.expectError("Can't open the bundle");
  // Tried in turn are a wrong checksum, a start within the filler bytes, an offset of 1000 and a
  // file that doesn't exist. Each must give none and must not throw.
  EXPECT_EQ(Bundle::open(file, 27, sum + 1), none);
  EXPECT_EQ(Bundle::open(file, 0, 0), none);
  EXPECT_EQ(Bundle::open(file, 1000, 0), none);
  EXPECT_EQ(Bundle::open(file + "?"), none);
  Ref<Bundle> bundle = Bundle::open(file, 27, sum);
  ASSERT_TRUE(bundle);
  // A file can't be opened a second time while its bundle is open. Unloading gives it free again,
  // as the next steps show.
  EXPECT_EQ(Bundle::open(file, 27, sum), none) << "open already";
  bundle->unload(true);
  // A checksum of 0 means that none is compared.
  EXPECT_TRUE(Bundle::open(file, 27, 0));

  // Cut or changed anywhere, a bundle is refused or still readable, never read beyond its end.
  for (size_t size = 0; size < content.size(); ++size) {
    EXPECT_EQ(Bundle::open(Bytes(content.begin(), content.begin() + size)), none) << size;
  }
  for (size_t i = 0; i < content.size(); ++i) {
    Bytes damaged = content;
    // Flips the highest and the lowest bit of one byte, so a length or offset can become both far
    // too large and slightly wrong.
    damaged[i] ^= 0x81;
    if (Ref<Bundle> open = Bundle::open(damaged)) {
      // Loading everything makes the damaged parts be read, not only the directory. Unloading
      // leaves nothing open for the next round.
      open->loadAll();
      open->unload(true);
    }
  }
}

TEST_F(Assets, OperationsCompleteBetweenFrames) {
  TestEngine::finishAll = true;
  auto opening = Bundle::openLater(packed({{"a.txt", "text"}}));
  // waitNow completes the operation without a step, so its result can be used at once.
  waitNow(opening);
  Ref<Bundle> bundle = opening->result();
  ASSERT_TRUE(bundle);
  auto loading = bundle->loadLater<TextAsset>("a");
  // Even with the bytes already in memory the operation isn't done at once. A caller can count on
  // finishing no sooner than the next step.
  EXPECT_FALSE(loading->done());
  engine.step();
  ASSERT_TRUE(loading->done());
  EXPECT_EQ(loading->result()->text(), "text");
}

TEST_F(Assets, UnloadingLeavesTheDataToThoseWhoHoldIt) {
  Bytes bytes = packed({{"a.txt", "text"}, {"b.txt", "more"}});
  Ref<Bundle> bundle = Bundle::open(bytes);
  Ref<TextAsset> held = bundle->load<TextAsset>("a");
  // Only "a" is held by a strong reference. "b" is merely watched, so unloadUnused may drop it,
  // while "a" must remain the same object on the next load.
  Weak<TextAsset> watched = bundle->load<TextAsset>("b");
  const TextAsset& data = *held;
  unloadUnused();
  EXPECT_FALSE(watched);
  EXPECT_EQ(bundle->load("a"), held);

  // With false only the bundle goes, and the asset in use lives on. With true, further down, the
  // assets end as well.
  bundle->unload(false);
  EXPECT_FALSE(bundle);
  EXPECT_TRUE(held);
  bundle = Bundle::open(bytes);
  // This is a new object from the reopened bundle, since the earlier one no longer belongs to any.
  held = bundle->load<TextAsset>("a");
  const TextAsset& again = *held;
  bundle->unload(true);
  // The reference now compares equal to none but still keeps the memory, so the plain reference
  // taken before can be read. Code that is in the middle of using an asset depends on this.
  EXPECT_EQ(held, none);
  EXPECT_EQ(again.text(), "text");
  (void)data;
}

TEST_F(Assets, RecordsReferToOthersAndAreCopiedToBeWritten) {
  // "near" exists in both bundles and "far" only in this one. A record looks in its own bundle
  // first and then in the others, and a name found nowhere gives none.
  Ref<Bundle> texts = Bundle::open(packed({{"far.txt", "far"}, {"near.txt", "wrong"}}));
  Ref<Bundle> bundle = Bundle::open(packed(
      {{"near.txt", "near"},
       {"a.asset", R"({"class": "Stats", "power": 5, "next": "b", "texts": ["near", "far", "?"]})"},
       {"b.asset", R"({"class": "Stats", "next": "a"})"},
       {"bad.asset", R"({"class": "Stats", "power": 5)"}}));
  Ref<Stats> stats = bundle->load<Stats>("a");
  ASSERT_TRUE(stats);
  // The two records name each other, so loading must use the object already begun and not load
  // without end.
  EXPECT_EQ(stats->next->next, stats);
  EXPECT_EQ(stats->texts[0]->text(), "near");
  EXPECT_EQ(stats->texts[1]->text(), "far");
  EXPECT_EQ(stats->texts[2], none);

  // The copy has its own values but shares the assets it refers to, so changing its power leaves
  // the loaded record alone.
  Ref<Stats> own = copy(stats);
  own->power = 6;
  EXPECT_EQ(stats->power, 5);
  EXPECT_EQ(own->next, stats->next);
  // Breaks the ring of a and b, in which each holds a strong reference to the other.
  stats->next->next = none;

  // The closing brace is missing in "bad.asset", and the message gives the line where reading
  // failed.
  engine.expectError("bad.asset: line 1");
  EXPECT_EQ(bundle->load("bad"), none);
}

TEST_F(Assets, RecordsMayStoreAnotherFormThanTheyUse) {
  auto letters = New<Letters>();
  letters->letters = {'a', 'b'};
  // The letters were set and the text was not, so the text in the JSON comes from beforeWrite. The
  // letters themselves don't appear.
  EXPECT_EQ(toJson(*letters), R"({"text":"ab","stats":null})");
  EXPECT_EQ(copy(letters)->letters, letters->letters);
  // "letters" isn't a stored field, so the [1] is passed over and afterRead fills the letters from
  // the text.
  EXPECT_EQ(fromJson<Letters>(R"({"text": "cd", "letters": [1]})")->letters,
            (std::vector<char>{'c', 'd'}));
}

TEST_F(Assets, LargeRecordsAreReadOnAWorkerUnlessTheyReferToOthers) {
  TestEngine::finishAll = true;
  // Large enough that the record is read on a worker.
  std::string text(100'000, 'x');
  // The argument is put in after the closing quote of the text. It can thus add a field or, as "?"
  // does, make the JSON invalid behind a long valid part.
  auto letters = [&](const std::string& more) {
    return R"({"class": "Letters", "text": ")" + text + "\"" + more + "}";
  };
  write("resources/Alone.asset", toBytes(letters("")));
  device().packageFolder = folder;
  Ref<Bundle> bundle = Bundle::open(packed({{"alone.asset", letters("")},
                                            {"refers.asset", letters(R"(, "stats": "stats")")},
                                            {"damaged.asset", letters("?")},
                                            {"stats.asset", R"({"class": "Stats"})"}}));
  auto alone = bundle->loadLater<Letters>("alone");
  auto refers = bundle->loadLater<Letters>("refers");
  auto damaged = bundle->loadLater<Letters>("damaged");
  auto builtin = Builtin::loadLater<Letters>("alone");
  engine.expectError("damaged.asset");
  engine.step();
  // Both ways of loading read on a worker. The names differ because a bundle stores its paths in
  // lower case, while the builtin file keeps the spelling it has on disk.
  for (const auto& loading : {alone, builtin}) {
    ASSERT_TRUE(loading->result());
    EXPECT_EQ(loading->result()->letters.size(), text.size());
    EXPECT_TRUE(loading->result()->readOnWorker);
    EXPECT_EQ(loading->result()->name(), loading == alone ? "alone" : "Alone");
  }
  // The object finished later is the one the bundle keeps, so a direct load gives it again and
  // makes no second copy.
  EXPECT_EQ(bundle->load("alone"), alone->result());
  EXPECT_TRUE(refers->result()->stats);
  // A reference has to be looked up among the loaded assets, so this record is read on the main
  // thread despite its size.
  EXPECT_FALSE(refers->result()->readOnWorker);
  EXPECT_EQ(damaged->result(), none);

  // The bundle goes while the operation is still open. The result must be none, even though the
  // asset had been loaded before.
  auto late = bundle->loadLater<Letters>("alone");
  bundle->unload(true);
  engine.step();
  EXPECT_EQ(late->result(), none);
}

TEST_F(Assets, BuiltinResourcesNeedTheirFolder) {
  write("first/resources/UI/Panel.txt", toBytes("1"));
  write("second/Works/Resources/ui/panel.txt", toBytes("2"));
  write("second/Works/Resources/Shaders/City/Water.asset",
        toBytes(R"({"class": "Shader", "shader": "City/Water"})"));
  // Builtin resources come from two places, and where both have a file the one in the package
  // folder wins, hence the "1".
  device().packageFolder = folder + "/first";
  device().dataFolder = folder + "/second";
  EXPECT_EQ(Builtin::load<TextAsset>("ui/PANEL")->text(), "1");
  // Unlike in a bundle, the file name alone isn't enough here.
  EXPECT_EQ(Builtin::load("panel"), none);
  // The shader is found by the name it gives itself, which keeps its slash.
  EXPECT_EQ(Shader::find("City/Water")->name(), "City/Water");
  EXPECT_EQ(Shader::find("City/Fire"), none);
  EXPECT_TRUE(engine.logged("There is no shader City/Fire"));
}

TEST_F(Assets, TemplatesGiveWholeTreesBeforeTheyWake) {
  // Paths in components start at the root of the template, also for a component further down.
  // "Wing/Handle" is therefore the child's child, and "." in the wing means the gate itself.
  Ref<Bundle> bundle =
      Bundle::open(packed({{"stats.asset", R"({"class": "Stats", "power": 7})"}, {"Gate.asset", R"({
    "class": "Template", "tag": "gate", "transform": {"position": {"y": 2}},
    "components": [{"class": "Door", "speed": 3, "handle": "Wing/Handle", "stats": "stats"}],
    "children": [
      {"name": "Wing", "active": false, "children": [{"name": "Handle"}],
       "components": [{"class": "Door", "enabled": false, "other": "."}, {"class": "Window"}]}]})"}}));
  // The unknown class costs only that component. The Door beside it in the same list is still
  // made.
  engine.expectError("Gate.asset: Wing: unknown class Window");
  Ref<SceneObject> gate = bundle->load<Template>("gate")->build();
  Ref<Door> door = gate->get<Door>();
  // The value is 0 before waking and 3 afterwards. A 1 would mean that the door woke before its
  // stored speed was set.
  EXPECT_EQ(door->speedAtWake, 0);
  wakeTree(gate);
  EXPECT_EQ(door->speedAtWake, 3);
  // The template has no name, so the object takes that of the file, with its capital letter.
  EXPECT_EQ(gate->name(), "Gate");
  EXPECT_EQ(gate->tag(), "gate");
  EXPECT_EQ(gate->transform()->localPosition().y, 2);
  EXPECT_EQ(door->handle->name(), "Handle");
  EXPECT_EQ(door->stats->power, 7);
  Ref<SceneObject> wing = gate->children()[0];
  EXPECT_FALSE(wing->active());
  EXPECT_FALSE(wing->get<Door>()->enabled());
  // Looking up a part works across inactive objects and disabled components: the reference was
  // set, though the wing is both.
  EXPECT_EQ(wing->get<Door>()->other, door);
}

TEST_F(Assets, ScenesAreFoundByTheirFile) {
  Ref<Bundle> bundle = Bundle::open(packed({{"maps/Field.asset", R"({
    "class": "SceneFile", "objects": [{"name": "Ground"}, {"name": "Sky"}]})"}}));
  engine.expectError("There is no scene nowhere");
  // A scene that isn't found is reported and answered with false, and the next one can still be
  // opened.
  EXPECT_FALSE(openSceneNow("nowhere"));
  EXPECT_TRUE(openSceneNow("field"));
  // The objects are looked up only after a step, when the change of scene is complete.
  engine.step();
  EXPECT_TRUE(findObject("Ground"));
  EXPECT_TRUE(findObject("Sky"));
}

}  // namespace sample
