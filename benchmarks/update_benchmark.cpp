// What an update of 15,000 files costs, each time beside the same work without the client. "bare" tells how
// many times as long as that it takes.
#include <benchmark/benchmark.h>
#include <mbedtls/md.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/patch/file_packer.h"
#include "client/assets/patch/patch_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/crypt.h"
#include "client/core/game_define.h"
#include "client/core/settings.h"
#include "client/core/text/json_helper.h"
#include "client/core/ufile.h"
#include "engine/base/file.h"
#include "engine/device/device.h"
#include "engine/testing.h"

namespace {

using namespace client;
using namespace client::Vorn::Res;
using namespace client::Vorn::Res::Patch;

constexpr int files = 15000;

// A client with a folder of its own.
struct Client {
  Client() {
    Settings::Set("luaKey", "12345678901234567890123456789012");
    // The folder's name is ready here, since members are initialised before the constructor's body
    // runs. The destructor's body likewise runs before the members go.
    engine::device().persistentFolder = folder;
    std::filesystem::create_directories(folder);
  }
  ~Client() { std::filesystem::remove_all(folder); }

  engine::TestEngine engine;
  // The process id keeps two runs at the same time apart. Within one run each benchmark gets the
  // same path again, so the destructor has to remove what the last one left.
  const std::string folder =
      std::filesystem::temp_directory_path() / ("update_benchmark_" + std::to_string(getpid()));
};

// The paths are the same in each version, but the version goes into the hashed text: part0 is
// hashed as "models/castle/part01" in version 1 and "models/castle/part02" in version 2. Two
// versions therefore share their paths and differ in their sums, which ListDownloads relies on.
Ref<PatchManifest> MakeManifest(int version) {
  auto manifest = New<PatchManifest>();
  manifest->ResourceVersion = version;
  for (int i = 0; i < files; ++i) {
    std::string path = "models/castle/part" + std::to_string(i);
    manifest->ElementList.push_back(
        New<PatchElement>(path, Crypt::StringMD5(path + std::to_string(version)), 100000 + i,
                          version, std::vector<std::string>{"shader/shader"}, "ua", 12345 + i,
                          false, std::vector<std::string>()));
  }
  manifest->BuildLookups();
  return manifest;
}

// Both by turns, so that whatever else the machine does meets both, and by the processor's time: the disk makes
// now one wait, now the other.
template <class Work, class Bare>
void Beside(
    benchmark::State& state, Work&& work, Bare&& bare,
    const std::function<void()>& prepare = [] {}) {
  // The result is kept in a variable, so a run has to return something; that is why work with
  // nothing to give returns true. std::clock counts processor time of the whole process, other
  // threads included. With 1,000,000 ticks to a second, 250,000 ticks give 0.25.
  auto seconds = [](auto& run) {
    std::clock_t start = std::clock();
    auto result = run();  // it goes after the clock has stopped
    benchmark::DoNotOptimize(result);
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  };
  std::vector<double> worked, alone;
  for (auto _ : state) {
    // Runs once for each pair and outside both clocks. Nothing is reset between work and bare, so
    // the two must not spoil each other's input or output.
    prepare();
    worked.push_back(seconds(work));
    alone.push_back(seconds(bare));
    // Only the client's time is reported as the benchmark's own, which needs UseManualTime where
    // it is registered. The bare time shows up in the counter alone.
    state.SetIterationTime(worked.back());
  }
  auto median = [](std::vector<double>& times) {
    // Puts the middle value in its place without sorting the rest, and reorders the vector as it
    // does. With an even number of times the upper middle is taken: 4, 1, 3, 2 gives index 2,
    // which is 3. One slow round hardly moves it, as it would an average.
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return times[times.size() / 2];
  };
  // A median of 30 ms beside a bare one of 20 ms gives 1.5.
  state.counters["bare"] = median(worked) / median(alone);
}

// What lies at each path.
std::unordered_map<std::string, std::string> PathsIn(const Bytes& text) {
  engine::JsonDocument json = engine::parseJson(engine::asText(text));
  std::unordered_map<std::string, std::string> found;
  for (const auto& element : json["ElementList"].GetArray()) {
    // Both texts are copied into the map, which outlives the parsed document.
    found[element["path"].GetString()] = element["md5"].GetString();
  }
  return found;
}

void ReadManifest(benchmark::State& state) {
  Client client;
  const std::string json = Vorn::Utility::JsonHelper::ObjectToJson(*MakeManifest(1));
  // Encrypted once, ahead of the loop, so that both sides start from the same bytes and neither is
  // charged for making them.
  const Bytes stored = Crypt::AESEncrypt(engine::toBytes(json), GameDefine::luaKey());
  Beside(
      state, [&] { return PatchManifest::Deserialize(stored, false); },
      [&] { return PathsIn(Crypt::AESDecrypt(stored, GameDefine::luaKey())); });
}
BENCHMARK(ReadManifest)->UseManualTime()->Unit(benchmark::kMillisecond);

// Bare: its text, written field by field.
void StoreManifest(benchmark::State& state) {
  Client client;
  Ref<PatchManifest> manifest = MakeManifest(2);
  // StorePatchManifest takes no argument, so the manifest is put in place beforehand. The bare
  // side writes out the same object.
  AssetBundleManager::Instance()->localPatchManifest = manifest;
  Ref<PatchManager> patches = PatchManager::Instance();
  Beside(
      state,
      [&] {
        patches->StorePatchManifest();
        return true;
      },
      [&] {
        rapidjson::StringBuffer text;
        rapidjson::Writer writer(text);
        // Passing the length spares a search for the end of the text.
        auto write = [&](const std::string& word) { writer.String(word.data(), word.size()); };
        writer.StartArray();
        for (const auto& element : manifest->ElementList) {
          writer.StartObject();
          writer.Key("path"), write(element->path);
          writer.Key("addr"), write(element->addr);
          writer.Key("md5"), write(element->md5);
          writer.Key("size"), writer.Int64(element->size);
          writer.Key("ver"), writer.Int(element->ver);
          writer.Key("vn"), write(element->vn);
          writer.Key("crc"), writer.Uint(element->crc);
          writer.Key("dep"), writer.StartArray();
          for (const std::string& word : element->dep) write(word);
          writer.EndArray();
          writer.Key("isDlc"), writer.Bool(element->isDlc);
          writer.Key("dlc"), writer.StartArray();
          for (const std::string& word : element->dlc) write(word);
          writer.EndArray();
          writer.EndObject();
        }
        writer.EndArray();
        // The pointer belongs to the buffer, which must live until the bytes are copied for
        // encryption. GetSize leaves out the closing zero.
        auto* bytes = reinterpret_cast<const uint8_t*>(text.GetString());
        UFile::CreateFile(client.folder + "/bare",
                          Crypt::AESEncrypt({bytes, bytes + text.GetSize()}, GameDefine::luaKey()));
        return true;
      });
}
BENCHMARK(StoreManifest)->UseManualTime()->Unit(benchmark::kMillisecond);

// All files of an update are recorded at once. The record is a text within a text.
void RecordDownloads(benchmark::State& state) {
  Client client;
  auto manifest = MakeManifest(1);
  Ref<PatchManager> patches = PatchManager::Instance();
  Beside(
      state,
      [&] {
        // The last function given to Beside puts in an empty cache before each round. Without it,
        // later rounds would meet files that are recorded already.
        patches->CacheDownloadPatchFiles(manifest->ElementList);
        return true;
      },
      [&] {
        std::unordered_map<std::string, std::string> known;
        for (const auto& element : manifest->ElementList) known[element->addr] = element->md5;
        // Sized by the map and not by the list: elements that share an address become one entry,
        // and no blank record is left at the end.
        std::vector<Vorn::Utility::JsonHelper::DictionaryWrapper> all(known.size());
        size_t next = 0;
        for (const auto& [key, value] : known) all[next++] = {key, value};
        // The inner text becomes the single string of an outer array, so its quotation marks are
        // escaped on the way. That second pass is part of the cost compared.
        engine::writeFile(client.folder + "/bare",
                          engine::toJson(std::vector<std::string>{engine::toJson(all)}));
        // Handing the map back moves its destruction behind the stopped clock.
        return known;
      },
      [&] { patches->_cache = New<PatchCache>(); });
}
BENCHMARK(RecordDownloads)->UseManualTime()->Unit(benchmark::kMillisecond);

// Bare: the three lookups by which every file is judged.
void ListDownloads(benchmark::State& state) {
  Client client;
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  bundles->appPatchManifest = MakeManifest(1);
  // Versions 1 and 2 differ in the sum of each file and the cache is empty, so no file drops out
  // early and the bare list ends with 15,000 entries.
  bundles->localPatchManifest = MakeManifest(2);
  Ref<PatchManager> patches = PatchManager::Instance();
  patches->_cache = New<PatchCache>();
  // A copy, made before the loop, so that the bare side searches a plain map of its own.
  std::unordered_map<std::string, Ref<PatchElement>> shipped = bundles->appPatchManifest->Elements;
  Beside(
      state, [&] { return patches->GetPatchDownloadList(); },
      [&] {
        std::vector<Ref<PatchElement>> missing;
        for (const auto& element : bundles->localPatchManifest->ElementList) {
          if (patches->_cache->CachedFileHashList.find(element->addr)) continue;
          auto found = shipped.find(element->path);
          // The order matters: the entry may be read only once it is known to exist. A file is
          // missing if it was not shipped or was shipped with another sum.
          if (found == shipped.end() || found->second->md5 != element->md5)
            missing.push_back(element);
        }
        return missing;
      });
}
BENCHMARK(ListDownloads)->UseManualTime()->Unit(benchmark::kMillisecond);

// The next bytes of a file, as many as there is room for, and their sum.
std::array<uint8_t, 16> BareMD5(std::ifstream& file, Bytes& bytes) {
  std::array<uint8_t, 16> digest;
  // The whole buffer is hashed however much was read, so callers must size it to the content.
  // After a short read the old bytes behind it would count too.
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  mbedtls_md(mbedtls_md_info_from_type(MBEDTLS_MD_MD5), bytes.data(), bytes.size(), digest.data());
  return digest;
}

void CheckDownload(benchmark::State& state) {
  Client client;
  // 50 << 20 is 52,428,800 bytes. The bare side later reads into this same buffer, so it allocates
  // none for the content while timed.
  Bytes content(50 << 20, 'x');
  const std::string file = PatchHelper::MakeSandboxCacheFilePath("large");
  UFile::CreateFile(file, content);
  // The expected sum comes from the file just written, so the two agree.
  const std::string md5 = UFile::FileMD5(file);
  Ref<PatchManager> patches = PatchManager::Instance();
  Beside(
      state, [&] { return patches->CheckContentIntegrity("large", md5, 0); },
      [&] {
        std::ifstream in(file, std::ios::binary);
        return BareMD5(in, content);
      });
}
BENCHMARK(CheckDownload)->UseManualTime()->Unit(benchmark::kMillisecond);

void Unpack(benchmark::State& state) {
  Client client;
  Bytes content(static_cast<size_t>(state.range(1)), 'x');
  const auto count = static_cast<int>(state.range(0));
  // The name starts with a slash, so it can be appended to a folder: 7 gives "/file7".
  auto name = [](int i) { return "/file" + std::to_string(i); };
  for (int i = 0; i < count; ++i) UFile::CreateFile(client.folder + "/source" + name(i), content);
  FilePacker::PackFiles(client.folder + "/source", client.folder + "/pack");
  Beside(
      state,
      [&] {
        return FilePacker::UnPackFiles(client.folder + "/pack", client.folder + "/out", none, true,
                                       false);
      },
      [&] {
        // One stream serves the whole loop, so each read goes on where the last one stopped. It
        // takes equal pieces from the start of the pack and does not look up where an entry
        // begins.
        std::ifstream pack(client.folder + "/pack", std::ios::binary);
        for (int i = 0; i < count; ++i) {
          benchmark::DoNotOptimize(BareMD5(pack, content));
          // The stream closes at the end of each turn, so flushing the file falls within the
          // measured time.
          std::ofstream out(client.folder + "/bare" + name(i), std::ios::binary);
          out.write(reinterpret_cast<const char*>(content.data()),
                    static_cast<std::streamsize>(content.size()));
        }
        return true;
      },
      [&] {  // both write new files
        std::filesystem::remove_all(client.folder + "/out");
        std::filesystem::remove_all(client.folder + "/bare");
        // An output stream does not create folders, so the bare side needs its own made anew after
        // the removal.
        std::filesystem::create_directories(client.folder + "/bare");
      });
}
// The first argument is the number of files, the second the size of each: 2000 of 20,480 bytes
// make 40,960,000 in all, and 20 of 5,242,880 make 104,857,600. One case weighs the cost per file,
// the other the cost per byte.
BENCHMARK(Unpack)
    ->Args({2000, 20 << 10})
    ->Args({20, 5 << 20})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
