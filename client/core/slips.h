#pragma once
#include <string>

namespace client {

// Logs an error that the author of the rules has made in a call of the client: the text, and the
// files and lines that led here. The same one is told once, however often it happens, and not at all
// where something was wrong already with what the call was given. Without it nothing would happen,
// and nobody would say why.
void TellSlip(const std::string& text);

// Tells the author of the rules about something that he may have meant, in a line where the rules
// print.
void TellDoubt(const std::string& text);

// The same about a setting, which counts for all that the client does. It is told once, from wherever
// the client reads it.
void TellSetting(const std::string& text);

}  // namespace client
