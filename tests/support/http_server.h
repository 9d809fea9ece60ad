#pragma once

#include "net/server/http_server.h"

namespace test {

using game::HttpAnswer;
using game::HttpRequest;

/// Records all requests.
struct HttpServer : game::HttpServer {
  HttpServer() { RecordRequests(); }
};

}  // namespace test
