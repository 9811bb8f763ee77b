#pragma once

// The program's edition, as App/Edition in "vel.ini" says: "broker", "broker2" or "quote". Any other word stands for
// "broker".
enum class Edition {
    Broker,   // the user logs in to the broker, and can trade
    Broker2,  // like Broker, but with other order views
    Quote,    // the user logs in to the quote service, and cannot trade
};

Edition GetEdition();
