/*
 * Checks how large the codebooks of a Vorbis file claim to be, before a decoder makes tables of
 * them. HasUsualCodebooks takes the Ogg pages apart until it meets the setup packet, and IsUsual
 * walks through its codebooks. What lies between their sizes must be passed over to the exact bit,
 * or the next codebook would be read from the wrong place.
 */
#include "engine/media/codebooks.h"

#include <ogg/ogg.h>

#include <bit>
#include <cmath>

namespace engine {
namespace {

constexpr long LARGEST_CODEBOOK = 1 << 16;  // numbers; encoders need a quarter of it at most
constexpr std::string_view SETUP = "\5vorbis";

void PassLengths(oggpack_buffer& bits, long entries) {
  if (oggpack_read(&bits, 1) == 1) {  // in order: how many have each length
    oggpack_adv(&bits, 5);
    // Each count takes just the bits that the remaining entries need: 4 bits for 10. A count of 0
    // is possible; past the end of the data the answer is -1, which ends the loop.
    for (long entry = 0, count = 0; entry < entries && count >= 0; entry += count)
      count = oggpack_read(&bits, std::bit_width(static_cast<unsigned long>(entries - entry)));
    return;
  }
  const bool hasGaps = oggpack_read(&bits, 1) == 1;
  for (long entry = 0; entry < entries; ++entry) {
    if (!hasGaps || oggpack_read(&bits, 1) == 1) oggpack_adv(&bits, 5);
  }
}

void PassNumbers(oggpack_buffer& bits, long entries, long dimensions) {
  const long kind = oggpack_read(&bits, 4);
  if (kind == 0) return;
  oggpack_adv(&bits, 2 * 32);
  const long width = oggpack_read(&bits, 4) + 1;
  oggpack_adv(&bits, 1);
  long count = entries * dimensions;
  if (kind == 1) {  // they share the numbers of one dimension
    // The largest number whose power still fits: 81 entries of 4 dimensions give 3, since 3^4 is
    // 81 and 4^4 is 256.
    count = 0;
    while (std::pow(count + 1, dimensions) <= entries) ++count;
  }
  oggpack_adv(&bits, static_cast<int>(count * width));
}

bool IsUsual(const ogg_packet& setup) {
  oggpack_buffer bits;
  oggpack_readinit(&bits, setup.packet, static_cast<int>(setup.bytes));
  oggpack_adv(&bits, 8 * SETUP.size());
  // The byte holds the number of codebooks less one, so a 3 stands for four.
  for (long left = oggpack_read(&bits, 8); left >= 0; --left) {
    oggpack_adv(&bits, 24);  // the mark of a codebook
    const long dimensions = oggpack_read(&bits, 16), entries = oggpack_read(&bits, 24);
    // Data that end too early read as -1 and are refused here as well.
    if (dimensions <= 0 || entries < 0 || dimensions * entries > LARGEST_CODEBOOK) return false;
    PassLengths(bits, entries);
    PassNumbers(bits, entries, dimensions);
  }
  return true;
}

struct Pages {
  ogg_sync_state file;
  ogg_stream_state sound;

  explicit Pages(std::string_view bytes) {
    const auto size = static_cast<long>(bytes.size());
    ogg_sync_init(&file);
    ogg_stream_init(&sound, 0);
    if (char* buffer = ogg_sync_buffer(&file, size)) bytes.copy(buffer, bytes.size());
    ogg_sync_wrote(&file, size);
  }
  Pages(const Pages&) = delete;
  ~Pages() {
    ogg_stream_clear(&sound);
    ogg_sync_clear(&file);
  }
};

}  // namespace

bool HasUsualCodebooks(std::string_view file) {
  // A second mark means a second sound. Without any mark both searches agree, and the loop below
  // finds nothing.
  if (file.find(SETUP) != file.rfind(SETUP)) return false;
  Pages pages(file);
  ogg_page page;
  ogg_packet packet;
  while (const int isPage = ogg_sync_pageout(&pages.file, &page)) {  // negative: it has passed over some bytes
    if (isPage < 0) continue;
    // The stream takes only pages with its own serial number, so it adopts that of each stream
    // that begins.
    if (ogg_page_bos(&page)) ogg_stream_reset_serialno(&pages.sound, ogg_page_serialno(&page));
    ogg_stream_pagein(&pages.sound, &page);
    while (ogg_stream_packetout(&pages.sound, &packet)) {
      const std::string_view content(reinterpret_cast<char*>(packet.packet), packet.bytes);
      if (content.starts_with(SETUP)) return IsUsual(packet);
    }
  }
  return false;
}

}  // namespace engine
