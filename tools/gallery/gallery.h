// A program of pages to look at. A page is a file tools/gallery/NAME_page.cpp with a variable like this:
//
//   const Page BUTTONS{"buttons", "Buttons in all their states", [] {
//     auto stage = AddStage(10);
//     stage->AddChild(...);
//   }};
//
// The function builds scene objects, which are destroyed when the next page comes.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/display/stage.h"
#include "game/services/assets/linkage_swf.h"

namespace gallery {

struct Page {
  Page(std::string pageName, std::string pageTitle, std::function<void()> builder);
  std::string name, title;
  std::function<void()> build;
};

// What the command line has said with --set NAME=VALUE.
std::string Setting(const std::string& name, const std::string& otherwise);

// A display list of its own, drawn at that depth among the cameras. Its units are the screen's pixels.
std::shared_ptr<engine::Stage> AddStage(float depth);

void UseContentMaster();  // cards are made from it from then on

// A page of the game's own views: on the vector stage with its layers (SwfUtils, LayoutUtils), and built once the
// artwork is loaded.
void BuildWithArtwork(std::vector<game::LinkageSWF::Entry> artwork, std::function<void()> build);

// A page with the templates of those bundles.
void BuildWithTemplates(std::vector<std::string> bundles, std::function<void()> build);

// Runs the program with the arguments of its command line and returns its exit code.
int Run(int count, char** arguments, const char* programName);

}  // namespace gallery
