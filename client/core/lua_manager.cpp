/*
 * Brings up the Lua state of the rules, links it to the client and takes it down again. A start
 * runs the chunk "main", binds the functions in the table that it returns to delegates, and then
 * calls the rules' own start. From then on the client reaches the rules through these delegates,
 * or by a function's name in the state. Modules come in through one loader, which picks their
 * source by name and load mode. At the end the rules are told first, then the delegates are
 * emptied, and the state closes last.
 */
#include "client/core/lua_manager.h"

#include <map>

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_reference.h"
#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/deciphered.h"
#include "client/core/lua/json_module.h"
#include "client/core/lua/pb_module.h"
#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/core/res_define.h"
#include "client/core/text/ustring.h"
#include "client/core/timers/repeat_timer.h"
#include "client/shell/game_starter.h"
#include "client/ui/panels/ui_debug.h"
#include "engine/assets/builtin.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

using Vorn::Res::AssetBundleManager;
using Vorn::Res::AssetReference;
using Vorn::Res::AssetSystem;
using Vorn::Res::EAssetLoadMode;

namespace {

// Asks the rules for a value. When they fail or answer another kind, that is the neutral value, and
// is told once: some are asked for at each hit.
template <class T>
T Setting(const LuaManager::ValueDelegate<T>& rules, const std::string& name,
          const Args& arguments) {
  return LuaDataInterface::AnswerOf(name, [&] { return rules(name, arguments); });
}

// Closes rules that still hold their manager when that is dropped: the two hold each other, and
// would outlive all singletons.
Weak<LuaManager> latestManager;
// The reference is weak, so remembering the manager doesn't keep it alive. If it is gone already,
// there is nothing to close.
void CloseRules() {
  if (Ref<LuaManager> left = latestManager) left->DestroyLuaEnv();
}

}  // namespace

LuaManager::LuaManager() : tickTimer_(New<RepeatTimer>(0.0f, 1.0f)) {
  LUA_CONSTRUCTOR(LuaManager);
  latestManager = Weak<LuaManager>(this);
  Singletons::Remember(CloseRules);  // called after the manager was dropped
}

// The black list is checked between the two halves of the start: when it throws, the entry
// functions are bound, but the rules' start isn't called and RulesStarted stays false.
void LuaManager::Start() {
  LUA_METHOD(Start);
  if (luaEnv_) {
    DestoryLua(false);
    Logger::LogError("lua旧状态机没有销毁 (the rules run already: end them first)");
  }
  InitLuaEnv();
  CheckBlackList();
  StartRules();
}

void LuaManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // The housekeeping timer and the rules both run on the frame's unscaled time, not on deltaTime.
  float passed = engine::Time::unscaledDelta();
  if (luaEnv_ && tickTimer_->Update(passed)) luaEnv_->Housekeep();
  funUpdate_(passed);  // comes last, since the rules may fail
}

void LuaManager::End() {
  LUA_METHOD(End);
  // The rules end while this manager is still the current one. The base's End forgets it, and an
  // Instance call after that would build a new manager.
  DestoryLua(false);
  ModuleManager::End();
}

void LuaManager::DebugGUI() {
  LUA_METHOD(DebugGUI);
  if (!luaEnv_ || !GameStarter::Instance || !GameStarter::Instance->IsShowInnerGameDebug) return;
  // Kilobytes become megabytes: 1536 / 1024.0 = 1.5, shown as 1.50MB.
  double megabytes = GetLuaUsedMemorySize() / 1024.0;
  UIDebug::GUILogLabel(UString::Format("Lua memory : {0:N2}MB", {megabytes}));
}

void LuaManager::DestoryLua(bool hotUpdate) {
  LUA_METHOD(DestoryLua, hotUpdate);
  // Rules that fail at their end must not keep the old state alive.
  engine::guarded("Lua End", [&] { funEnd_(hotUpdate); });
  Unbind();
  // The member is emptied before the release, so a second call can't release the same reference
  // again.
  if (Ref<AssetReference> bundle = std::exchange(logicLuaRef_, none)) bundle->Release();
  DestroyLuaEnv();
}

// Expects that DestoryLua has run: unlike Start, it doesn't look for an old state, whose end
// function would then not be called. It doesn't check the black list either.
void LuaManager::ApplyNewLuaEnv() {
  LUA_METHOD(ApplyNewLuaEnv);
  InitLuaEnv();
  StartRules();
}

void LuaManager::InitLuaEnv() {
  LUA_METHOD(InitLuaEnv);
  if (!AssetSystem::Initialized()) {
    engine::Log::error("assetsystem no init ,dont call luaManager");
  }
  luaEnv_ = std::make_unique<LuaState>();
  // The loader and the native modules must be in place before StartLuaScript, because the main
  // chunk may already require modules.
  luaEnv_->SetLoader({this, &LuaManager::CustomLoaderMethod});
  luaEnv_->AddNativeModule("rapidjson", &lua::openJsonModule);
  luaEnv_->AddNativeModule("pb", &lua::openPbModule);
  StartLuaScript();
}

void LuaManager::StartLuaScript() {
  LUA_METHOD(StartLuaScript);
  std::optional<Bytes> code = CustomLoaderMethod("main");
  // Without a main chunk the state stays open with nothing bound, and this is no error.
  if (!code || !luaEnv_) return;
  Args results = luaEnv_->Run(*code, "Main");
  if (results.size() != 1 || !results[0].Is<LuaTable>()) {
    throw std::runtime_error("The Lua chunk \"main\" must return one table of entry functions");
  }
  Bind(results.Get<LuaTable>(0));
  LoadString("require('framework/Release')");
  SetLuaGlobalMacro();
}

void LuaManager::StartRules() {
  LUA_METHOD(StartRules);
  funStart_();
  // Reached only when the rules' start hasn't thrown. It copies rulesBound_ instead of setting
  // true, because without a main chunk there was no start to call.
  rulesStarted_ = rulesBound_;
}

void LuaManager::DestroyLuaEnv() {
  LUA_METHOD(DestroyLuaEnv);
  // Moving the state out empties luaEnv_ before Close runs, so calls that come back here meanwhile
  // find no state, and a second call does nothing.
  if (std::unique_ptr<LuaState> state = std::move(luaEnv_)) state->Close();
}

void LuaManager::SetLuaGlobalMacro() {
  LUA_METHOD(SetLuaGlobalMacro);
  LoadString("HotFixEnable = true");
}

Value LuaManager::ExecuteScript(const Bytes& code, const std::string& chunkName) {
  LUA_METHOD(ExecuteScript, code, chunkName);
  if (!luaEnv_) return none;
  Args results = luaEnv_->Run(code, chunkName);
  // A chunk that returns 7 answers 7, and one that returns 7, 8 answers a list of both. One that
  // returns nothing answers an empty list, while none means that there is no state.
  if (results.size() == 1) return results[0];
  return std::vector<Value>(results.begin(), results.end());
}

std::optional<Args> LuaManager::LoadString(const std::string& code) {
  LUA_METHOD(LoadString, code);
  // Nothing means that there is no state; a chunk without results gives empty Args. What Run
  // throws goes to the caller.
  if (!luaEnv_) return std::nullopt;
  return luaEnv_->Run(code, "chunk");
}

std::optional<Args> LuaManager::CallLuaFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaFunc, funcName, param);
  if (!luaEnv_) return std::nullopt;
  try {
    std::optional<Args> results = luaEnv_->Call(funcName, param);
    // An empty answer means that the function is missing, not that it returned nothing. The state
    // is tested again, since the call itself may have ended it. A missing name is told once, but a
    // failure is logged at each call.
    if (!results && luaEnv_) {
      const std::string lack = "The rules have no function " + funcName;
      if (engine::Log::isNew(lack)) luaEnv_->Tell(lack);
    }
    return results;
  } catch (const std::exception& failure) {
    Logger::LogError(engine::describe(failure));
    return std::nullopt;
  }
}

int LuaManager::CallLuaIntFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaIntFunc, funcName, param);
  return AskForInt(funcName, param).value_or(0);
}

std::optional<int> LuaManager::AskForInt(const std::string& funcName, const Args& param) {
  LUA_METHOD(AskForInt, funcName, param);
  // While the function isn't bound, the answer is a real 0. Once it is bound, a failure gives an
  // empty optional, which CallLuaIntFunc turns into 0 as well.
  return funcGetLuaInt_ ? Setting(funcGetLuaInt_, funcName, param) : 0;
}

bool LuaManager::CallLuaBoolFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaBoolFunc, funcName, param);
  return Setting(funcGetLuaBool_, funcName, param);
}

float LuaManager::CallLuaFloatFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaFloatFunc, funcName, param);
  return Setting(funcGetLuaFloat_, funcName, param);
}

std::string LuaManager::CallLuaStringFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaStringFunc, funcName, param);
  return Setting(funcGetLuaString_, funcName, param);
}

engine::Vec2 LuaManager::CallLuaVector2Func(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector2Func, funcName, param);
  return Setting(funcGetLuaVector2_, funcName, param);
}

engine::Vec3 LuaManager::CallLuaVector3Func(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector3Func, funcName, param);
  return Setting(funcGetLuaVector3_, funcName, param);
}

engine::Vec2i LuaManager::CallLuaVector2IntFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector2IntFunc, funcName, param);
  return Setting(funcGetLuaVector2Int_, funcName, param);
}

engine::Rect LuaManager::CallLuaRectFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaRectFunc, funcName, param);
  return Setting(funcGetLuaRect_, funcName, param);
}

LuaTable LuaManager::CreateNewLuaTable() {
  LUA_METHOD(CreateNewLuaTable);
  return luaEnv_ ? luaEnv_->NewTable() : LuaTable();
}

std::string LuaManager::GetLuaLanguage(const std::string& key) {
  LUA_METHOD(GetLuaLanguage, key);
  std::string text;
  engine::guarded("GetLanguage", [&] { text = FunLanguage(key); });
  return text;
}

// Already true while the main chunk runs, before the entry functions are bound; ask RulesStarted
// to know whether the rules are running.
bool LuaManager::LuaEnvExist() {
  LUA_METHOD(LuaEnvExist);
  return luaEnv_ != nullptr;
}

bool LuaManager::RulesStarted() const {
  LUA_METHOD(RulesStarted);
  return rulesStarted_;
}

int64_t LuaManager::GetLuaUsedMemorySize() {
  LUA_METHOD(GetLuaUsedMemorySize);
  return luaEnv_ ? luaEnv_->UsedKilobytes() : 0;
}

void LuaManager::Collect() {
  LUA_METHOD(Collect);
  if (luaEnv_) luaEnv_->Collect();
}

std::optional<Bytes> LuaManager::CustomLoaderMethod(const std::string& fileName) {
  LUA_METHOD(CustomLoaderMethod, fileName);
  // Language tables are taken as they are in both load modes, with neither a bundle nor
  // DecryptLua.
  if (fileName.starts_with("language_")) {
    auto table = engine::Builtin::load<engine::TextAsset>(fileName);
    return table ? std::optional(table->bytes()) : std::nullopt;
  }
  if (AssetSystem::LoadMode == EAssetLoadMode::BundleMode) return LoadFromBundle(fileName);

  std::string file = fileName + ".lua";
  std::optional<Bytes> code = ResManager::Instance()->LoadLua(logicLuaRef_, file, file);
  // Outside bundle mode no reference is kept between loads. In bundle mode logicLuaRef_ stays
  // until DestoryLua.
  if (Ref<AssetReference> reference = std::exchange(logicLuaRef_, none)) reference->Release();
  return code;
}

std::optional<Bytes> LuaManager::LoadFromBundle(const std::string& fileName) {
  LUA_METHOD(LoadFromBundle, fileName);
  Ref<ResManager> resources = ResManager::Instance();
  // Only the bundle's path is in lower case: "framework/Release" gives
  // "luabyte/framework/release", while LoadLua still gets the name as it was written.
  std::string own = "luabyte/" + UString::ToLowerFast(fileName);
  std::optional<Bytes> code;
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  // The package may have a module of a later release than the one that counts.
  if (bundles->GetLocalPathElementInfo(own) && bundles->CheckAssetExist(own)) {
    // A local reference, so that a module's own bundle is released right after the load and
    // logicLuaRef_ keeps meaning the common one.
    Ref<AssetReference> reference;
    code = resources->LoadLua(reference, own, fileName);
    if (reference) reference->Release();
  }
  // Also taken when the module's own bundle is there but yields no code.
  if (!code) {
    code = resources->LoadLua(logicLuaRef_, ResDefine::LoadLogicLuaAb, fileName);
    if (logicLuaRef_) logicLuaRef_->ReleaseStableAsset();
  }
  return code ? std::optional(DecryptLua(*code)) : std::nullopt;
}

Bytes LuaManager::DecryptLua(const Bytes& code) {
  LUA_STATIC(LuaManager, DecryptLua, code);
  return code.empty() ? code : Deciphered(code);
}

void LuaManager::Bind(const LuaTable& entries) {
  LUA_METHOD(Bind, entries);
  std::map<std::string, Value> given;
  try {
    // This copy serves only the spelling check below. If the conversion fails, it stays empty and
    // the check finds nothing, but the binding goes on, since it reads from the table itself.
    given = entries.As<std::map<std::string, Value>>();
  } catch (const WrongKind&) {  // the rules keep something there by another key than a text
  }
  auto bind = [&](const char* name, auto& function) {
    // The delegate's own type decides how the Lua function is called and what its result is read
    // as.
    function = entries.Get<std::remove_reference_t<decltype(function)>>(name);
    if (function) return;
    for (const auto& [key, value] : given) {  // a function may be left out, but not misspelled
      if (lua::areAlike(key, name))
        engine::Log::errorOnce("The table that main.lua returns has no " + std::string(name) +
                               ", so nobody calls its " + key);
    }
  };
  bind("Start", funStart_);
  bind("End", funEnd_);
  bind("Update", funUpdate_);
  bind("GetLanguage", FunLanguage);
  bind("HandleMsg", FunHandleMsg);
  bind("HandleEvent", FunHandleEvent);
  bind("HandleSpecialEvent", FunHandleSpecialEvent);
  // One Lua function is bound to eight delegates that differ in their result type. The int one
  // yields an optional, so that AskForInt can tell a failure from 0.
  bind("GetLuaValue", funcGetLuaInt_);
  bind("GetLuaValue", funcGetLuaBool_);
  bind("GetLuaValue", funcGetLuaFloat_);
  bind("GetLuaValue", funcGetLuaString_);
  bind("GetLuaValue", funcGetLuaVector2_);
  bind("GetLuaValue", funcGetLuaVector3_);
  bind("GetLuaValue", funcGetLuaVector2Int_);
  bind("GetLuaValue", funcGetLuaRect_);
  rulesBound_ = true;
}

// Forgets all functions of the rules, so that no call reaches the Lua state that is about to go.
void LuaManager::Unbind() {
  LUA_METHOD(Unbind);
  auto clear = [](auto&... functions) { ((functions = none), ...); };
  // Must list the same delegates that Bind fills: one left out here would still point into the
  // closed state.
  clear(funStart_, funEnd_, funUpdate_, FunLanguage, FunHandleMsg, FunHandleEvent,
        FunHandleSpecialEvent, funcGetLuaInt_, funcGetLuaBool_, funcGetLuaFloat_, funcGetLuaString_,
        funcGetLuaVector2_, funcGetLuaVector3_, funcGetLuaVector2Int_, funcGetLuaRect_);
  rulesBound_ = rulesStarted_ = false;
}

void LuaManager::CheckBlackList() {
  LUA_METHOD(CheckBlackList);
  if (!luaEnv_) return;
  // The names come from a global of the rules, so the main chunk must have run before.
  for (const auto& name : luaEnv_->Global<std::vector<std::string>>("blackWrapTypeStrs")) {
    if (!LuaState::HasClass(name)) {
      throw std::runtime_error("blackWrapTypeStrs names no class of the client: " + name);
    }
  }
}

}  // namespace client

// Other source files see only the declarations of these bases, so their bodies are compiled here.
template class client::ManagerBase<client::LuaManager>;
template class client::ModuleManager<client::LuaManager>;
