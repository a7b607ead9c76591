// Mails that the player writes to us, in the device's own mailer.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game::Mail {

struct Addresses {
  std::string support, feedback;
};
void SetAddresses(Addresses addresses);

void OpenMailer(std::string_view address, std::string_view subject, std::string_view body);  // escapes the body alone
void Open(std::string_view title, std::string_view message);                                 // without a recipient
// The others tell the server where in the game the mailer was opened.
void Open(std::string_view address, std::string_view title, std::string_view body, std::string_view callFrom);
void OpenContact(std::uint64_t userId, std::string_view callFrom);
void OpenRequest(std::uint64_t userId, std::string_view callFrom);
void OpenRealEventContact(std::uint64_t userId, std::string_view callFrom);

std::string Title(std::string_view title);                         // behind the game's name
std::string Body(std::string_view message, std::uint64_t userId);  // followed by what support needs to know

}  // namespace game::Mail
