#pragma once

#include "net/downloads/client_settings.h"  // moved
