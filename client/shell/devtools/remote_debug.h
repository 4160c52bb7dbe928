#pragma once
#include <memory>

#include "client/core/singleton.h"
#include "engine/web/http_listener.h"

namespace client {

// Runs Lua that a developer's machine posts to this client, as Base64, and answers with
// the results. It listens only while the developer's switch is on.
class RemoteDebug : public Singleton<RemoteDebug> {
 public:
  using Exchange = engine::HttpListener::Exchange;

  void StartListen();
  void Stop();
  // Whether requests are heard. False also when the port couldn't be opened.
  bool IsListening();

  // Runs on the listener's thread, and has the main thread handle the request.
  void ListenerCallback(const std::shared_ptr<Exchange>& exchange);
  std::string HandleRequest(const engine::HttpRequest& request, engine::HttpResponse& response);

  static inline bool Enabled = false;
  int32_t Port = 10088;
  BOOST_DESCRIBE_CLASS(RemoteDebug, (Singleton<RemoteDebug>), (Enabled, Port), (), ())

 private:
  std::unique_ptr<engine::HttpListener> httpListener_;  // exists from a start to the next stop
};

}  // namespace client
