#pragma once

#include "platform/core/class_info.h"
#include "platform/core/errors.h"
#include "platform/core/fields.h"
