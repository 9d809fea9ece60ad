#pragma once

#include "net/server/http_server.h"

namespace test {

using game::HttpAnswer;
using game::HttpRequest;

/// A server that records all requests.
struct HttpServer : game::HttpServer {
  HttpServer() { RecordRequests(); }
};

}  // namespace test
