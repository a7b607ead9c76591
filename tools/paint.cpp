// Paints the pictures of all cards from their lines in content/figures, and describes those of profile cards.
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <future>
#include <thread>

#include "tools/paint/figure.h"
#include "tools/paint/skins.h"

namespace {

struct Picture {
  const char* folder;
  paint::View view;
  bool isRound;
};

// Each view gives the pixels of the side, the point of the figure in the middle, the span of the
// figure that fits in, and the first layer to paint. The piece leaves out what lies below layer
// 10.
constexpr Picture PICTURES[] = {
    {"piece", {256, {0, 192}, 372, 10}, true},
    {"512", {512, {0, 256}, 512, 5}, false},
    {"boss", {512, {0, 236}, 480, 0}, false},
    {"main", {1024, {0, 256}, 530, 0}, false},
};

void PaintCard(const paint::Figure& figure, const std::string& target) {
  for (const Picture& picture : PICTURES) {
    paint::Sheet sheet = paint::Portray(figure, picture.view);
    // Fits a side of 256 alone: the middle is at 128, and a radius of 126 leaves two pixels at the
    // edge. A round picture of another size needs other numbers.
    if (picture.isRound) sheet.RoundOff({128, 128}, 126);
    const std::string folder = target + "/chara/" + picture.folder + "/" + figure.id;
    std::filesystem::create_directories(folder);
    sheet.SavePng(folder + "/" + figure.id + ".png");
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::puts(
        "paint CONTENT TARGET\nWrites each figure's piece, standing figure, boss and large picture below "
        "TARGET/chara, and what\nprofile cards are dressed with below TARGET/profilecard.");
    return count == 2 && arguments[1] == std::string("--help") ? 0 : 2;
  }
  try {
    const std::vector<paint::Figure> figures = paint::ReadFigures(std::string(arguments[1]) + "/figures");
    paint::DescribeSkins(arguments[1], arguments[2]);
    // The painters draw their work from this one counter. next++ is atomic, so no two get the same
    // figure, and a quick one simply takes more.
    std::atomic<std::size_t> next = 0;
    // hardware_concurrency may give 0, and without the 1 there would then be no painter and no
    // picture.
    std::vector<std::future<void>> painters(std::max(1u, std::thread::hardware_concurrency()));
    for (auto& painter : painters) {
      painter = std::async(std::launch::async, [&] {
        for (std::size_t i = next++; i < figures.size(); i = next++) PaintCard(figures[i], arguments[2]);
      });
    }
    // get waits for the painter and throws here what it threw there, so the error reaches the
    // catch below.
    for (auto& painter : painters) painter.get();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
