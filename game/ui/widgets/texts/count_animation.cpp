/*
 * Joins a list of segments into the string of one label. Describe fills the list from template
 * words, the setters change the ends of the numbers, and alpha blends them all together. The
 * string is rebuilt late in the frame, and only when alpha differs from the value of the last
 * build, which Refresh forces by storing one outside the blend.
 */
#include "game/ui/widgets/texts/count_animation.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace game {

RichTextCountAnimation::DATA& RichTextCountAnimation::Segment(int index) {
  // A negative index counts as 0. Growing the list may move its elements, so don't keep a
  // reference from an earlier call across one with a higher index.
  const auto place = static_cast<std::size_t>(std::max(index, 0));
  if (place >= datas.size()) datas.resize(place + 1);
  return datas[place];
}

double RichTextCountAnimation::GetCurrent(int index) {
  const DATA& data = Segment(index);
  // From 100 to 200 at alpha 0.25 this gives 50 + 75 = 125.
  return data.valTo * alpha + data.valFrom * (1 - static_cast<double>(alpha));
}

void RichTextCountAnimation::SetValue(double value) {
  SetBoth(defaultIndex, value);
  Refresh();
}

void RichTextCountAnimation::UpdateText() {
  std::string& text = Target().text;
  text.clear();
  for (int i = 0; i < std::ssize(datas); ++i) {
    const DATA& data = Segment(i);
    if (data.skip) continue;
    // An INT with equal ends skips the blend and is cut to a whole number; a counting one is
    // rounded, so 0 to 5 shows 3 at alpha 0.5.
    if (data.type == DATATYPE::TEXT)
      text += data.text;
    else if (data.type == DATATYPE::FLOAT)
      Extentions::ToCharsNonAlloc(GetCurrent(i), text, 2);
    else if (data.valFrom == data.valTo)
      Extentions::ToCharsNonAlloc(static_cast<long long>(data.valTo), text);
    else
      Extentions::ToCharsNonAlloc(std::llround(GetCurrent(i)), text);
  }
  if (text.empty()) text = " ";
}

void RichTextCountAnimation::OnLateUpdate() {
  if (alpha == prevAlpha_) return;
  UpdateText();
  // Stored before OnFinish runs, so that a Refresh made in there still leads to another build. A
  // Refresh while alpha rests at 1 makes OnFinish run again.
  prevAlpha_ = alpha;
  if (alpha == 1 && OnFinish) OnFinish();
}

void RichTextCountAnimation::OnAnimatorValue(std::string_view name, float value) {
  if (name == "alpha") alpha = value;
}

void RichTextCountAnimation::Describe(const std::vector<std::string>& words) {
  for (std::string_view word : words) {
    DATA& data = datas.emplace_back();
    // The mark comes off first, so that "~{int}" is still known as a number.
    if ((data.skip = word.starts_with('~'))) word.remove_prefix(1);
    data.type = word.starts_with("{int")     ? DATATYPE::INT
                : word.starts_with("{float") ? DATATYPE::FLOAT
                                             : DATATYPE::TEXT;
    if (data.type == DATATYPE::TEXT)
      data.text = word;
    else if (word.ends_with("*}"))
      defaultIndex = static_cast<int>(datas.size()) - 1;
  }
}

void RichTextCountAnimation::CopyFrom(const RichTextCountAnimation& original, const Copies&) {
  datas = original.datas;
  alpha = original.alpha;
  defaultIndex = original.defaultIndex;
}

void Extentions::ToCharsNonAlloc(long long value, std::string& output, int digits, char space) {
  // The longest long long takes 20 characters with its sign, so the conversion can't run out of
  // room.
  char buffer[24];
  const char* end = std::to_chars(buffer, std::end(buffer), value).ptr;
  const auto length = static_cast<int>(end - buffer);
  if (digits > length) output.append(static_cast<std::size_t>(digits - length), space);
  output.append(buffer, static_cast<std::size_t>(length));
}

void Extentions::ToCharsNonAlloc(double value, std::string& output, int digits) {
  // The sign is written apart because the whole part may be 0, which would lose it: -0.5 gives
  // "-0.50" with two digits.
  if (value < 0) output += '-';
  double whole = 0;
  const double scale = std::pow(10.0, digits);
  // The cap keeps 1.999 at "1.99" where rounding would give 100 hundredths. A small fraction is
  // padded with zeros when written, so 3.05 keeps its "05".
  const double fraction = std::min(std::nearbyint(std::modf(std::abs(value), &whole) * scale), scale - 1);
  ToCharsNonAlloc(static_cast<long long>(whole), output);
  output += '.';
  ToCharsNonAlloc(static_cast<long long>(fraction), output, digits);
}

}  // namespace game
