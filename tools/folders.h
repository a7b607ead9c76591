// Where the program, the tools and the tests find the project's files, from whatever folder they are started.
#pragma once

#include <string>
#include <string_view>

std::string SourcePath(std::string_view path);   // below the project's root
std::string ContentPath(std::string_view path);  // below what the build has made of content/
