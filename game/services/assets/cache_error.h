// Why the cache of downloaded bundles, or a download into it, failed.
#pragma once

#include <exception>

#include "engine/base/enum_names.h"

namespace game {

NAMED_ENUM(CacheErrorType, NONE = 0, NORMAL = 1,
           UNAUTHORIZED_ACCESS = 2,  // the device refused access to a path
           FAILED_REFRESH_INDEX = 3  // the index could not be compared with the files
);

CacheErrorType CacheErrorTypeOf(const std::exception& error);  // of one that the files raised
}  // namespace game
