#pragma once

// Includes all headers of core that define values.

#include "platform/core/boxed.h"
#include "platform/core/class_info.h"
#include "platform/core/color.h"
#include "platform/core/containers.h"
#include "platform/core/culture.h"
#include "platform/core/curves.h"
#include "platform/core/errors.h"
#include "platform/core/fields.h"
#include "platform/core/geometry.h"
#include "platform/core/hash128.h"
#include "platform/core/json.h"
#include "platform/core/mathf.h"
#include "platform/core/matrix.h"
#include "platform/core/pattern.h"
#include "platform/core/per_run.h"
#include "platform/core/quaternion.h"
#include "platform/core/random.h"
#include "platform/core/text.h"
#include "platform/core/vector.h"
