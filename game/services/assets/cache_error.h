// Why the cache of downloaded bundles, or a download into it, failed.
#pragma once

#include <exception>
#include <string_view>

#include "engine/base/enum_names.h"

namespace game {

NAMED_ENUM(CacheErrorType, NONE = 0, NORMAL = 1,
           UNAUTHORIZED_ACCESS = 2,  // the device refused access to a path
           FAILED_REFRESH_INDEX = 3  // the index could not be compared with the files
);

CacheErrorType CacheErrorTypeOf(const std::exception& error);  // of one that the files raised

// The texts of cache errors begin with one of these and a colon.
namespace CacheErrorConst {

inline constexpr std::string_view ERROR_PREFIX_UNAUTHORIZED_ACCESS = "__unauth_access__";
inline constexpr std::string_view ERROR_PREFIX_NORMAL = "__normal__";

inline bool UnautholizedAccess(std::string_view error) {
  return error.starts_with(ERROR_PREFIX_UNAUTHORIZED_ACCESS);
}

}  // namespace CacheErrorConst
}  // namespace game
