#pragma once

#include "net/server/http_server.h"

namespace test {

using game::HttpAnswer;
using game::HttpRequest;
using game::HttpServer;

}  // namespace test
