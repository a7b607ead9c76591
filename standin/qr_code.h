// Pictures that a camera reads.
#pragma once

#include <string>
#include <string_view>

namespace standin {

// A square PNG of about that size, with its quiet zone.
std::string QRCodePng(std::string_view text, int size);

}  // namespace standin
