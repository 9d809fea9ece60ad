#pragma once

#include "net/downloads/web_download.h"  // moved
