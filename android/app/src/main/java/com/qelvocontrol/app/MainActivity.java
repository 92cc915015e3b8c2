package com.qelvocontrol.app;

import android.content.Intent;
import android.content.pm.ActivityInfo;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /** Drops the link or push that first opened the app, which Android repeats when the user returns to it. */
    @Override
    protected void onCreate(Bundle savedInstanceState) {
        boolean isFromHistory = (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isFromHistory || savedInstanceState != null) setIntent(new Intent(Intent.ACTION_MAIN));
        super.onCreate(savedInstanceState);
    }

    /** Allows both landscape orientations for wide pages. The plug-in for screen orientation supports only one. */
    @Override
    public void setRequestedOrientation(int orientation) {
        boolean isWide = orientation == ActivityInfo.SCREEN_ORIENTATION_LANDSCAPE;
        super.setRequestedOrientation(isWide ? ActivityInfo.SCREEN_ORIENTATION_SENSOR_LANDSCAPE : orientation);
    }
}
