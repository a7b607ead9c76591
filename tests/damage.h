// What storage, a network or a stranger may have made of some bytes. Whoever reads them gives an error or a result, and
// never anything worse.
#pragma once

#include <algorithm>
#include <chrono>
#include <functional>
#include <iostream>
#include <iterator>
#include <random>
#include <string>

namespace engine {

inline std::string Damaged(std::string text, std::mt19937& random) {
  auto below = [&](std::size_t end) { return end ? random() % end : 0; };
  for (std::size_t changes = 1 + below(4); changes > 0; --changes) {
    std::size_t at = below(text.size());
    switch (below(6)) {
      case 0:
        text.resize(at);
        break;
      case 1:
        text.insert(at, 1, static_cast<char>(random()));
        break;
      case 2:
        text.erase(at, 1 + below(20));
        break;
      case 3:
        text.insert(at, text.substr(below(text.size()), below(60)));
        break;
      case 4: {  // digits for digits: other ids, counts and positions
        std::size_t digit = text.find_first_of("0123456789", at);
        if (digit != text.npos) text[digit] = static_cast<char>('0' + below(10));
        break;
      }
      default:
        if (at < text.size()) text[at] = static_cast<char>(random());
    }
  }
  return text;
}

// Feeds damaged copies of `valid`, and now and then pure noise, for a while (DAMAGE_SECONDS for longer, DAMAGE_SEED for
// others); returns how many were refused.
template <class Error>
int Feed(const std::string& valid, const std::function<void(const std::string&)>& read) {
  const char *seconds = std::getenv("DAMAGE_SECONDS"), *seed = std::getenv("DAMAGE_SEED");
  std::mt19937 random(seed ? std::atoi(seed) : 20260131);
  int refused = 0, fed = 0;
  auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(seconds ? 1000 * std::atoi(seconds) : 650);
  for (; std::chrono::steady_clock::now() < end; ++fed) {
    std::string text;
    if (random() % 16)
      text = Damaged(valid, random);
    else
      std::generate_n(std::back_inserter(text), random() % 100, [&] { return static_cast<char>(random()); });
    try {
      read(text);
    } catch (const Error&) {
      ++refused;
    }
  }
  if (seconds) std::cout << fed << " damaged inputs, " << refused << " refused\n";
  return refused;
}

}  // namespace engine
