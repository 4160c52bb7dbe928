// What the server connection costs: frames beside the bare cipher, and the way from the socket to
// the rules' handler.
#include <benchmark/benchmark.h>
#include <sodium.h>

#include "client/core/crypt.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua_manager.h"
#include "client/core/settings.h"
#include "client/core/singletons.h"
#include "client/core/threads/loom.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/net/net_proto_encode_package_parser.h"
#include "engine/testing.h"
#include "tests/peers/game_server.h"

namespace client {
namespace {

[[maybe_unused]] const int fastest = sodium_init();  // chooses the cipher for this processor

void EncodeFrame(benchmark::State& state) {
  auto encoder = New<NetProtoEncodePackageParser>();
  auto package = New<NetSendPackage>();
  package->BytesData.resize(state.range(0));
  Bytes key(32);
  int64_t counter = 0;
  for (auto _ : state) {
    encoder->GetBuffer()->Clear();
    encoder->EncodeWithEncrypy(package, key, ++counter);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(EncodeFrame)->Arg(64)->Arg(16384);

void EncodeFrameBare(benchmark::State& state) {
  Bytes sequence(state.range(0) + 6), key(32);
  uint64_t counter = 0;
  for (auto _ : state) {
    ++counter;
    crypto_stream_chacha20_xor(sequence.data(), sequence.data(), sequence.size(),
                               reinterpret_cast<const uint8_t*>(&counter), key.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(EncodeFrameBare)->Arg(64)->Arg(16384);

// A connected client whose handler is a Lua function that counts.
struct Connected {
  Connected() {
    const std::string seed(32, 's');
    Settings::Set("serverSeed", Crypt::ToHex(engine::toBytes(seed)));
    server = std::make_unique<GameServer>(seed);
    Loom::Initialize();
    LuaManager::Instance()->FunHandleMsg =
        lua.Run("count = 0  return function(number, body) count = count + 1 end", "handler")
            .Get<LuaManager::HandleMsgDelegate>(0);
    NetManager::Instance()->ConnectServer("127.0.0.1", server->port());
    while (!NetManager::Instance()->IsReady()) Frame();
    for (int i = 0; i < 1000; ++i) thousand += GameServer::frame(7, std::string(64, 'x'));
  }
  ~Connected() {
    NetManager::Instance()->End();
    Singletons::ForgetAll();
  }
  void Frame() {
    engine.step(0);
    NetManager::Instance()->Tick(0);
  }
  int64_t Count() { return lua.Global<int64_t>("count"); }

  engine::TestEngine engine;
  LuaState lua;
  std::unique_ptr<GameServer> server;
  std::string thousand;
};

// A thousand messages leave the server, and frames run until the handler has them all.
void SocketToHandler(benchmark::State& state) {
  Connected client;
  int64_t expected = 0;
  for (auto _ : state) {
    client.server->sendBytes(client.thousand);
    expected += 1000;
    while (client.Count() < expected) client.Frame();
  }
  state.SetItemsProcessed(expected);
}
BENCHMARK(SocketToHandler)->UseRealTime();

// The one frame that delivers a thousand messages that wait.
void FrameWithThousandMessages(benchmark::State& state) {
  Connected client;
  for (auto _ : state) {
    state.PauseTiming();
    client.server->sendBytes(client.thousand);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    state.ResumeTiming();
    client.Frame();
  }
  state.counters["messages"] =
      benchmark::Counter(client.Count(), benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameWithThousandMessages)->UseRealTime()->Iterations(200);

}  // namespace
}  // namespace client
