// The artwork of the display list: symbols by name, described in text files (content/symbols/README.md tells how).
//
// What no description covers is made up: a plate that carries its name, takes any frame and any label, and grows the
// parts that the program asks for. Each such thing is logged once, so that the log lists the art still to be described.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/movie_clip.h"
#include "engine/draw/description.h"

namespace engine {

class AssetBundle;

// A description that cannot be read; the text names the file and the line.
using SymbolError = DescriptionError;

namespace Symbols {

// Makes the symbols of one file known under a source such as "Resources/icon.swf". The bundle, such as
// "swf/common/icon", is what they are dropped by. An empty description is fine: everything is made up then. A source
// that is known already stays as it is. `pictures` finds the pictures that the description names; null gives an
// outline.
using PictureFinder = std::function<std::shared_ptr<Texture>(const std::string& name)>;
void RegisterBundle(std::string_view bundle, std::string_view source, std::string_view description,
                    PictureFinder pictures = nullptr);
// The same with what lies in an open bundle: its "symbols.txt", where it has one, and the pictures beside it.
void RegisterBundle(std::string_view bundle, std::string_view source, const std::shared_ptr<AssetBundle>& assets);
bool IsRegistered(std::string_view source);
// By the bundle's name, with or without ".swf". Clips that live keep their artwork.
void UnloadSwf(std::string_view file);

// Null when the source is not registered.
std::shared_ptr<MovieClip> CreateMovieClip(std::string_view source, std::string_view linkage);
std::shared_ptr<Scale9MovieClip> CreateScale9MovieClip(std::string_view source, std::string_view linkage);

// A word that number displays have beside their digits and signs, under the label of its frame. Told before any of them
// is made.
void AddGlyphWord(std::string_view label, std::string_view text);

// The art that was asked for and not found, one line each, in order.
std::vector<std::string> MissingArt();
void ForgetMissingArt();

}  // namespace Symbols

}  // namespace engine
