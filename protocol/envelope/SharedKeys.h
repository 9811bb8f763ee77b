// Build settings that must be equal in the plug-in and in the broker's server. Anybody who has the library can read
// them, so they protect nothing: plain http is allowed on the loopback address only.
#pragma once

namespace Ts {

// CEncryptEngine puts this after the optional prefix and derives the key for login fields from the
// whole. After a change, fields enciphered with the old value can no longer be read.
constexpr const char* keySalt = "739B8680-B75B-4C58-8F2E-A96A8E1B79DD";
// Goes last into the text that MakeRequestToken hashes, after the login text and the timestamp.
constexpr const char* tokenSuffix = "ttbejzUjwCUhXO";

// BuildKeyText takes the entry at number % 32, so the order counts as much as the wording. The
// number 16 picks the entry at index 16, and 118, the highest that Encipher makes, picks index 118
// - 96 = 22. The numbers 16 and 48 share a sentence, yet their pass texts are derived from
// different input, because the number itself is part of it. Changing one character changes the
// keys for every number that leads to that sentence. The size is written out, so a list with a
// sentence too few still compiles and ends in a null pointer.
constexpr const char* keySentences[32] = {
    "A patient heron counts a thread of smoke behind the rice barn.",
    "The tea merchant measures a basket of plums under the cedar bridge.",
    "The harbour pilot watches a basket of plums under the cedar bridge.",
    "A young swallow follows the first autumn rain along the river wall.",
    "A grey lantern measures the first autumn rain before the market opens.",
    "The old ferryman gathers the first autumn rain before the market opens.",
    "A grey lantern carries seven copper bells near the stone well.",
    "A patient heron counts nine paper boats along the river wall.",
    "A quiet weaver follows a basket of plums near the stone well.",
    "A patient heron watches seven copper bells near the stone well.",
    "A grey lantern counts the first autumn rain behind the rice barn.",
    "The old ferryman measures nine paper boats above the misty pass.",
    "A patient heron measures seven copper bells under the cedar bridge.",
    "A young swallow forgets nine paper boats before the market opens.",
    "The harbour pilot counts seven copper bells along the river wall.",
    "A young swallow carries the salt wind near the stone well.",
    "The tea merchant forgets nine paper boats behind the rice barn.",
    "The harbour pilot gathers four winter stars above the misty pass.",
    "A quiet weaver watches the first autumn rain near the stone well.",
    "A quiet weaver gathers a basket of plums beside the north gate.",
    "A young swallow measures a thread of smoke near the stone well.",
    "A young swallow remembers nine paper boats behind the rice barn.",
    "A patient heron forgets the turning tide behind the rice barn.",
    "The night clerk carries nine paper boats after the drums end.",
    "The harbour pilot follows the turning tide above the misty pass.",
    "The tea merchant follows seven copper bells after the drums end.",
    "A grey lantern counts the salt wind beside the north gate.",
    "The old ferryman carries the first autumn rain near the stone well.",
    "A young swallow follows the first autumn rain before the market opens.",
    "A young swallow measures four winter stars behind the rice barn.",
    "A quiet weaver watches the turning tide beside the north gate.",
    "A grey lantern counts a basket of plums under the cedar bridge.",
};

}  // namespace Ts
