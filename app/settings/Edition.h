#pragma once

// Chosen by App/Edition of "vel.ini": "broker", "broker2" or "quote". Any other word means the first.
enum class Edition {
    Broker,   // the user logs in to the broker, and can trade
    Broker2,  // like Broker, but with other order views
    Quote,    // the user logs in to the quote service, and cannot trade
};

Edition GetEdition();
