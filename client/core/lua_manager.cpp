#include "client/core/lua_manager.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_system.h"
#include "client/assets/crypt.h"
#include "client/assets/res_define.h"
#include "client/assets/res_manager.h"
#include "client/core/lua/json_module.h"
#include "client/core/lua/pb_module.h"
#include "client/core/text/ustring.h"
#include "client/shell/game_define.h"
#include "client/shell/game_starter.h"
#include "client/ui/panels/ui_debug.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {

using Vorn::Res::AssetBundleManager;
using Vorn::Res::AssetReference;
using Vorn::Res::AssetSystem;
using Vorn::Res::EAssetLoadMode;

LuaManager::LuaManager() : _tickTimer(New<RepeatTimer>(0.0f, 1.0f)) { LUA_CONSTRUCTOR(LuaManager); }

void LuaManager::Start() {
  LUA_METHOD(Start);
  if (_luaEnv) {
    DestoryLua(false);
    Logger::LogError("lua旧状态机没有销毁");
  }
  ModuleManager::Start();
  InitLuaEnv();
  CheckBlackList();
  _funStart();
}

void LuaManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  float passed = engine::Time::unscaledDelta();
  _funUpdate(passed);
  if (_luaEnv && _tickTimer->Update(passed)) _luaEnv->Housekeep();
  ModuleManager::Tick(deltaTime);
}

void LuaManager::End() {
  LUA_METHOD(End);
  DestoryLua(false);
  ModuleManager::End();
}

void LuaManager::DebugGUI() {
  LUA_METHOD(DebugGUI);
  if (!_luaEnv || !GameStarter::Instance || !GameStarter::Instance->IsShowInnerGameDebug) return;
  double megabytes = GetLuaUsedMemorySize() / 1024.0;
  UIDebug::GUILogLabel(UString::Format("Lua memory : {0:N2}MB", {megabytes}));
}

void LuaManager::DestoryLua(bool hotUpdate) {
  LUA_METHOD(DestoryLua, hotUpdate);
  // Rules that fail at their end must not keep the old state alive.
  engine::guarded("Lua End", [&] { _funEnd(hotUpdate); });
  Unbind();
  if (Ref<AssetReference> bundle = std::exchange(logicLuaRef, none)) bundle->Release();
  DestroyLuaEnv();
}

void LuaManager::ApplyNewLuaEnv() {
  LUA_METHOD(ApplyNewLuaEnv);
  InitLuaEnv();
  _funStart();
}

void LuaManager::InitLuaEnv() {
  LUA_METHOD(InitLuaEnv);
  if (!AssetSystem::Initialized()) {
    engine::Log::error("assetsystem no init ,dont call luaManager");
  }
  _luaEnv = std::make_unique<LuaState>();
  _luaEnv->SetLoader({this, &LuaManager::CustomLoaderMethod});
  _luaEnv->AddNativeModule("rapidjson", &lua::openJsonModule);
  _luaEnv->AddNativeModule("pb", &lua::openPbModule);
  StartLuaScript();
}

void LuaManager::StartLuaScript() {
  LUA_METHOD(StartLuaScript);
  std::optional<Bytes> code = CustomLoaderMethod("main");
  if (!code || !_luaEnv) return;
  Args results = _luaEnv->Run(*code, "Main");
  if (results.size() != 1 || !results[0].Is<LuaTable>()) {
    throw std::runtime_error("The Lua chunk \"main\" must return one table of entry functions");
  }
  Bind(results.Get<LuaTable>(0));
  LoadString("require('framework/Release')");
  SetLuaGlobalMacro();
}

void LuaManager::DestroyLuaEnv() {
  LUA_METHOD(DestroyLuaEnv);
  if (std::unique_ptr<LuaState> state = std::move(_luaEnv)) state->Close();
}

void LuaManager::SetLuaGlobalMacro() {
  LUA_METHOD(SetLuaGlobalMacro);
  LoadString("HotFixEnable = true");
}

Value LuaManager::ExecuteScript(const Bytes& code, const std::string& chunkName) {
  LUA_METHOD(ExecuteScript, code, chunkName);
  if (!_luaEnv) return none;
  Args results = _luaEnv->Run(code, chunkName);
  if (results.size() == 1) return results[0];
  return std::vector<Value>(results.begin(), results.end());
}

std::optional<Args> LuaManager::LoadString(const std::string& code) {
  LUA_METHOD(LoadString, code);
  if (!_luaEnv) return std::nullopt;
  return _luaEnv->Run(code, "chunk");
}

std::optional<Args> LuaManager::CallLuaFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaFunc, funcName, param);
  if (!_luaEnv) return std::nullopt;
  try {
    return _luaEnv->Call(funcName, param);
  } catch (const std::exception& failure) {
    Logger::LogError(engine::describe(failure));
    return std::nullopt;
  }
}

int LuaManager::CallLuaIntFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaIntFunc, funcName, param);
  return FuncGetLuaInt(funcName, param);
}

bool LuaManager::CallLuaBoolFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaBoolFunc, funcName, param);
  return FuncGetLuaBool(funcName, param);
}

float LuaManager::CallLuaFloatFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaFloatFunc, funcName, param);
  return FuncGetLuaFloat(funcName, param);
}

std::string LuaManager::CallLuaStringFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaStringFunc, funcName, param);
  return FuncGetLuaString(funcName, param);
}

engine::Vec2 LuaManager::CallLuaVector2Func(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector2Func, funcName, param);
  return FuncGetLuaVector2(funcName, param);
}

engine::Vec3 LuaManager::CallLuaVector3Func(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector3Func, funcName, param);
  return FuncGetLuaVector3(funcName, param);
}

engine::Vec2i LuaManager::CallLuaVector2IntFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaVector2IntFunc, funcName, param);
  return FuncGetLuaVector2Int(funcName, param);
}

engine::Rect LuaManager::CallLuaRectFunc(const std::string& funcName, const Args& param) {
  LUA_METHOD(CallLuaRectFunc, funcName, param);
  return FuncGetLuaRect(funcName, param);
}

LuaTable LuaManager::CreateNewLuaTable() {
  LUA_METHOD(CreateNewLuaTable);
  return _luaEnv ? _luaEnv->NewTable() : LuaTable();
}

std::string LuaManager::GetLuaLanguage(const std::string& key) {
  LUA_METHOD(GetLuaLanguage, key);
  return FunLanguage(key);
}

bool LuaManager::LuaEnvExist() {
  LUA_METHOD(LuaEnvExist);
  return _luaEnv != nullptr;
}

int64_t LuaManager::GetLuaUsedMemorySize() {
  LUA_METHOD(GetLuaUsedMemorySize);
  return _luaEnv ? _luaEnv->UsedKilobytes() : 0;
}

void LuaManager::Collect() {
  LUA_METHOD(Collect);
  if (_luaEnv) _luaEnv->Collect();
}

std::optional<Bytes> LuaManager::CustomLoaderMethod(const std::string& fileName) {
  LUA_METHOD(CustomLoaderMethod, fileName);
  if (fileName.starts_with("language_")) {
    auto table = engine::Builtin::load<engine::TextAsset>(fileName);
    return table ? std::optional(table->bytes()) : std::nullopt;
  }
  if (AssetSystem::LoadMode == EAssetLoadMode::BundleMode) return LoadFromBundle(fileName);

  std::string file = fileName + ".lua";
  std::optional<Bytes> code = ResManager::Instance()->LoadLua(logicLuaRef, file, file);
  if (Ref<AssetReference> reference = std::exchange(logicLuaRef, none)) reference->Release();
  return code;
}

std::optional<Bytes> LuaManager::LoadFromBundle(const std::string& fileName) {
  LUA_METHOD(LoadFromBundle, fileName);
  auto resources = ResManager::Instance();
  std::string own = "luabyte/" + UString::ToLowerFast(fileName);
  std::optional<Bytes> code;
  if (AssetBundleManager::Instance()->CheckAssetExist(own)) {
    Ref<AssetReference> reference;
    code = resources->LoadLua(reference, own, fileName);
    if (reference) reference->Release();
  } else {
    code = resources->LoadLua(logicLuaRef, ResDefine::LoadLogicLuaAb, fileName);
    if (logicLuaRef) logicLuaRef->ReleaseStableAsset();
  }
  return code ? std::optional(DecryptLua(*code)) : std::nullopt;
}

Bytes LuaManager::DecryptLua(const Bytes& code) {
  LUA_STATIC(LuaManager, DecryptLua, code);
  return code.empty() ? code : Crypt::AESDecrypt(code, GameDefine::luaKey());
}

void LuaManager::Bind(const LuaTable& entries) {
  LUA_METHOD(Bind, entries);
  auto bind = [&](const char* name, auto& function) {
    function = entries.Get<std::remove_reference_t<decltype(function)>>(name);
  };
  bind("Start", _funStart);
  bind("End", _funEnd);
  bind("Update", _funUpdate);
  bind("GetLanguage", FunLanguage);
  bind("HandleMsg", FunHandleMsg);
  bind("HandleEvent", FunHandleEvent);
  bind("HandleSpecialEvent", FunHandleSpecialEvent);
  bind("GetLuaValue", FuncGetLuaInt);
  bind("GetLuaValue", FuncGetLuaBool);
  bind("GetLuaValue", FuncGetLuaFloat);
  bind("GetLuaValue", FuncGetLuaString);
  bind("GetLuaValue", FuncGetLuaVector2);
  bind("GetLuaValue", FuncGetLuaVector3);
  bind("GetLuaValue", FuncGetLuaVector2Int);
  bind("GetLuaValue", FuncGetLuaRect);
}

// From here on no call reaches the state that is about to go.
void LuaManager::Unbind() {
  LUA_METHOD(Unbind);
  auto clear = [](auto&... functions) { ((functions = none), ...); };
  clear(_funStart, _funEnd, _funUpdate, FunLanguage, FunHandleMsg, FunHandleEvent,
        FunHandleSpecialEvent, FuncGetLuaInt, FuncGetLuaBool, FuncGetLuaFloat, FuncGetLuaString,
        FuncGetLuaVector2, FuncGetLuaVector3, FuncGetLuaVector2Int, FuncGetLuaRect);
}

void LuaManager::CheckBlackList() {
  LUA_METHOD(CheckBlackList);
  if (!_luaEnv) return;
  for (const auto& name : _luaEnv->Global<std::vector<std::string>>("blackWrapTypeStrs")) {
    if (!LuaState::HasClass(name)) {
      throw std::runtime_error("blackWrapTypeStrs names no class of the client: " + name);
    }
  }
}

}  // namespace client

template class client::ManagerBase<client::LuaManager>;
template class client::ModuleManager<client::LuaManager>;
